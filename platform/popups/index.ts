export { closeNearestDropdown, Dropdown, PopupDropdown, useDropdown } from "./Dropdown";
export { anyDropdownOpen, closeAllPopups } from "./openPopups";
export { placeAt } from "./place";
export type { Corners, Placement } from "./place";
export { Popup } from "./Popup";
export { tooltip } from "./tooltip";
export type { Tooltip, TooltipOptions } from "./tooltip";
export { useListbox } from "./useListbox";
