/*
 * Shows a named template in a dialog with a header of its own. The template receives setTitle and
 * fills the heading with it; the same heading names the dialog through aria-labelledby. Scrolling
 * the body feeds back into the header as a class, so the two parts share the state held here.
 */
import { useState } from "react";
import { Modal } from "../../../platform/dialogs";
import { DialogFrame } from "../../../platform/dialogs/ui";
import { Template, view } from "../../../platform/views";

/** A dialog that slides in from the side: the main menu, and on phones the song's menu. */
export const SidePanel = view(({ template, class: className = "" }: { template: string; class?: string }) => {
  const [title, setTitle] = useState("");
  // True while the body is scrolled at all: a scrollTop of 1 adds "is-scrolled" to the header, and
  // 0 removes it.
  const [isScrolled, setScrolled] = useState(false);
  return (
    <DialogFrame id="sidePanel" className={`sidePanel ${className}`} aria-labelledby="sidePanel-title">
      <div className="modal-content">
        <header className={`sidePanel-header${isScrolled ? " is-scrolled" : ""}`}>
          <button
            type="button"
            className="sidePanel-close js-btnClose"
            aria-label="Close"
            onClick={() => Modal.hide("sidePanel")}
          >
            <i className="qmi qmi-close" aria-hidden />
          </button>
          <h2 id="sidePanel-title">{title}</h2>
        </header>
        <div
          className="sidePanel-body"
          onScroll={({ currentTarget }) => setScrolled(currentTarget.scrollTop > 0)}
        >
          <Template name={template} data={{ setTitle }} />
        </div>
      </div>
    </DialogFrame>
  );
});
