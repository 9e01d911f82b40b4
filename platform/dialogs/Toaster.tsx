/*
 * Draws the current toast from ToastAlert and draws again as its phase changes, while a click
 * sends it away early.
 */
import { MessageText, view } from "../views";
import { ToastAlert } from "./ToastAlert";

/** The one toast, as it stands. */
export const Toaster = view(() => {
  const toast = ToastAlert.current();
  if (!toast) return null;
  const { title, message, type, style, icon, phase } = toast;
  // Waiting and leaving both go without the class, so gaining or losing it is what moves the
  // toast.
  const animate = phase === "resting" ? " animate" : "";
  return (
    <div className={`toast-alert ${style} ${type} clearfix show${animate}`} onClick={() => ToastAlert.hide()}>
      <div className="toast-container">
        {icon && (
          <div className="toast-gem" aria-hidden>
            <i className={`qmi qmi-${icon}`} />
          </div>
        )}
        <div className="toast-content" role="alert">
          {title && <h5>{title}</h5>}
          {message && <MessageText message={message} tag="p" />}
        </div>
      </div>
    </div>
  );
});
