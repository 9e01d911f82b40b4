/*
 * Carries the utm_ parameters of an arriving address over to a later signup: they are stored as
 * cookies for three days, then read back under their names without the prefix.
 */
import { setCookie } from "../../platform/device";

const names = ["campaign", "medium", "source", "term", "content"] as const;

const daysKept = 3;

/** What brought the visitor here is kept for a new account. */
export function keepCampaignTags(query: Record<string, string>): void {
  for (const name of names) {
    const value = query[`utm_${name}`];
    if (value) setCookie(`utm_${name}`, value, daysKept);
  }
}

export function campaignTags(): Partial<Record<(typeof names)[number], string>> {
  const cookies = new Map(
    document.cookie.split("; ").map((cookie) => {
      const [name = "", value = ""] = cookie.split("=");
      return [name, value];
    }),
  );
  // Tags whose cookie is absent or empty are left out of the result.
  return Object.fromEntries(
    names.flatMap((name) => {
      const value = cookies.get(`utm_${name}`);
      return value ? [[name, decodeURIComponent(value)]] : [];
    }),
  );
}
