/*
 * Draws whatever `Modal` and `Dialogs` currently hold, so other code opens a dialog by changing
 * their state. Closing takes two steps: the state first marks a dialog as closing, which sets its
 * frame to not open, and once the frame reports that it is hidden, `finish` takes the dialog out.
 * The template of a modal finds its own entry through the `DrawnModal` context.
 */
import { useId, useLayoutEffect, useRef } from "react";
import type { ReactNode } from "react";
import { hasTemplate, MessageText, Template, view } from "../views";
import { Dialogs } from "./Dialogs";
import type { ShownDialog } from "./Dialogs";
import { DrawnModal } from "./DialogFrame";
import { Modal } from "./Modal";
import { ModalFrame } from "./ModalFrame";
import { Toaster } from "./Toaster";

/** Draws every dialog and the toast; stands once in the page. */
export const DialogHosts = view(() => (
  <>
    <ModalHost />
    {Dialogs.shown().map((dialog) => (
      <SmallDialog key={dialog.id} dialog={dialog} />
    ))}
    <Toaster />
  </>
));

const ModalHost = view(() => {
  const modal = Modal.current();
  // Finishing changes the state of `Modal`, so it waits for an effect and isn't done while
  // drawing.
  useLayoutEffect(() => {
    // Nothing would ever close a dialog that isn't there.
    if (modal && !hasTemplate(modal.name)) Modal.finish(modal);
  }, [modal]);
  if (!modal) return null;
  return (
    <DrawnModal value={modal}>
      <Template name={modal.name} data={modal.data} />
    </DrawnModal>
  );
});

/**
 * The first button submits the form and has no click handler of its own, or one press would answer
 * twice. For a confirmation with "OK" and "Cancel", the first gives 0 and so true, the second
 * gives 1 and so false, and Escape gives undefined, which is false too.
 */
function SmallDialog({ dialog }: { dialog: ShownDialog }): ReactNode {
  const { title, message, small, className = "", closeButton, buttons, prompt, answer, closing } = dialog;
  const id = useId();
  const field = useRef<HTMLInputElement>(null);
  // Without a button this means the dialog was dismissed. The text is empty where there is no
  // field.
  const choose = (button?: number) => answer(button, field.current?.value ?? "");
  return (
    <ModalFrame
      open={!closing}
      className={`small-dialog ${className}`}
      dialogClassName={small ? "modal-sm" : ""}
      aria-labelledby={title ? id : undefined}
      aria-describedby={message ? id + "message" : undefined}
      onBackdrop={() => {}}
      onEscape={() => choose()}
      onHidden={() => Dialogs.finish(dialog.id)}
    >
      <form
        className="modal-content"
        onSubmit={(event) => {
          // Otherwise the browser would submit the form itself and load a page.
          event.preventDefault();
          // Enter in the field also submits, and so counts as the first button.
          choose(0);
        }}
      >
        {(title || closeButton) && (
          <header className="modal-header">
            <h2 className="modal-title" id={id}>
              {title && <MessageText message={title} />}
            </h2>
            {closeButton && (
              <button type="button" className="modal-close" aria-label="Close" onClick={() => choose()}>
                ×
              </button>
            )}
          </header>
        )}
        <div className="modal-body">
          {message && (
            <div id={id + "message"}>
              <MessageText message={message} tag="div" />
            </div>
          )}
          {prompt && (
            <input
              ref={field}
              className="form-control"
              aria-label={typeof title === "string" ? title : undefined}
              defaultValue={prompt.value}
              type={prompt.type ?? "text"}
              maxLength={prompt.maxLength}
              data-autofocus
            />
          )}
          {buttons.length === 0 && <span className="loading-dots" role="status" aria-label="Please wait" />}
        </div>
        {buttons.length > 0 && (
          <footer className="modal-footer">
            {buttons.map(({ label, style = "primary" }, i) => (
              <button
                key={i}
                type={i === 0 ? "submit" : "button"}
                className={`btn btn-${style}`}
                onClick={i === 0 ? undefined : () => choose(i)}
                data-autofocus={i === 0 && !prompt ? true : undefined}
              >
                {label}
              </button>
            ))}
          </footer>
        )}
      </form>
    </ModalFrame>
  );
}
