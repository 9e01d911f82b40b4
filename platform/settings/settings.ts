import { defaultClientSettings } from "../../types/ClientSettings";
import type { ClientSettings } from "../../types/ClientSettings";

/** What the server wrote into the boot page; in Node the defaults. Read once. */
export const settings: Readonly<ClientSettings> = Object.freeze({
  ...defaultClientSettings,
  ...readFromPage(),
});

function readFromPage(): Partial<ClientSettings> {
  const json = typeof document === "undefined" ? null : document.getElementById("qm-settings")?.textContent;
  if (!json) return {};
  try {
    return JSON.parse(json) as Partial<ClientSettings>;
  } catch (error) {
    console.error("The page's settings can't be read", error);
    return {};
  }
}
