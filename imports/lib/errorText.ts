import { ToastAlert } from "../../platform/dialogs";
import { Reports } from "../../platform/reports";

/** What to tell the user: the reason, else the message, else the code. */
export function errorText(error: unknown): string {
  const { reason, message, error: code } = (error ?? {}) as Record<string, unknown>;
  return String(reason || message || code || error);
}

export function reportAndToast(error: unknown): void {
  Reports.exception(error);
  ToastAlert.alert(errorText(error), "danger");
}
