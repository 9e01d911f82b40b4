export { Dialogs } from "./Dialogs";
export type { DialogButton, DialogOptions, OpenDialogOptions, PromptOptions } from "./Dialogs";
export { isInTopDialog } from "./isInTopDialog";
export { escapeHtml, markup, MarkupText } from "./markup";
export type { Message } from "./markup";
export { Modal } from "./Modal";
export type { ModalOptions } from "./Modal";
export { ToastAlert } from "./ToastAlert";
export type { ToastStyle, ToastType } from "./ToastAlert";
