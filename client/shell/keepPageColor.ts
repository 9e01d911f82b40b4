import { device } from "../../platform/device";
import { autorun } from "../../platform/reactive";
import { activeScreen } from "../views/appContainer/screens";

const colors: Partial<Record<string, string>> = { index: "#265C86", music: "white" };
const afterScreenChangeMs = 200;

/** What shows where the browser lets the page be pulled beyond its edge goes with the screen. */
export function keepPageColor(): void {
  if (device().isPhoneApp || device().isDesktopShell) return;
  autorun(() => {
    const color = colors[activeScreen() ?? ""] ?? "";
    setTimeout(() => (document.body.style.backgroundColor = color), afterScreenChangeMs);
  });
}
