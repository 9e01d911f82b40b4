export { AddressDialog } from "./AddressDialog";
export { DialogFrame } from "./DialogFrame";
export { DialogHosts } from "./DialogHosts";
export { ModalFrame } from "./ModalFrame";
