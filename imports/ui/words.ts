import { device } from "../../platform/device";

/** What people do with a control here, as texts say it. */
export const clickTap = () => (device().isMobile ? "tap" : "click");
export const ClickTap = () => (device().isMobile ? "Tap" : "Click");
export const clickingTapping = () => (device().isMobile ? "tapping" : "clicking");
export const ClickingTapping = () => (device().isMobile ? "Tapping" : "Clicking");

export const cmdCtrlKeyPrefix = () => (device().hasAppleKeyboard ? "⌘" : "Ctrl+");
export const shiftKeyPrefix = () => (device().hasAppleKeyboard ? "⇧" : "Shift+");

const months = ["Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"];

/** Such as "Mar 7, 2024", in local time. */
export function shortDate(date: Date | undefined): string {
  return date ? `${months[date.getMonth()]} ${date.getDate()}, ${date.getFullYear()}` : "";
}
