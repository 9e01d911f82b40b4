import { settings } from "../../platform/settings";

/** Under which name this site's reports are filed. */
export function getErrorReportEnvironment(host: string): string {
  if (!settings.build) return "dev";
  const named = Object.keys(settings.sites).find((name) => settings.sites[name] === host);
  if (named) return named;
  return ["alpha", "beta"].find((word) => host.includes(word)) ?? "unknown";
}
