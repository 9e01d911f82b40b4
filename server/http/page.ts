import type { ClientSettings } from "../../types/ClientSettings";

const marker = "<!--settings-->";

/** Puts the site's settings into the client page. */
export function fillPage(page: string, settings: ClientSettings): string {
  // "<" would end the script, whatever stands in a setting.
  const json = JSON.stringify(settings).replaceAll("<", "\\u003c");
  return page.replace(marker, () => `<script id="qm-settings" type="application/json">${json}</script>`);
}
