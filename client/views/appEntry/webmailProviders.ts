import { settings } from "../../../platform/settings";

interface Webmail {
  label: string;
  address: string;
}

/** Words in the first part of a mail domain; a later match replaces an earlier one. */
const webmailProviders = (): [words: string[], label: string, address?: string][] => {
  const { webmail, supportEmailAddress } = settings;
  const search = encodeURIComponent(`in:anywhere from:${supportEmailAddress}`);
  return [
    [["gmail", "gmx", "googlemail", "google"], "Gmail", webmail.gmail + search],
    [["aol", "wow", "love", "ygm"], "AOL Mail", webmail.aol],
    [["comcast"], "Comcast Mail", webmail.comcast],
    [["yahoo", "ymail", "rocketmail"], "Yahoo! Mail", webmail.yahoo],
    [["hotmail"], "Hotmail"],
    [["live"], webmail.liveLabel, webmail.live],
    [["outlook", "msn"], "Outlook Webmail", webmail.outlook],
  ];
};

/** Where the owner of the address reads their mail, if it is known. */
export function findWebmail(email: string | undefined): Webmail | undefined {
  const domain = email?.split("@")[1]?.toLowerCase();
  if (!domain?.includes(".")) return undefined;
  const [first = ""] = domain.split(".");
  let found: Webmail | undefined;
  for (const [words, label, address] of webmailProviders())
    if (words.some((word) => first.includes(word)))
      found = { label, address: address ?? found?.address ?? `https://${domain}` };
  return found;
}
