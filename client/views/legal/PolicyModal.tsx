/*
 * Shows the terms or the privacy policy in a dialog with two ways to close it. The terms come in a
 * frame from the configured address; the privacy policy is the same PrivacyText as on its own
 * page.
 */
import type { ReactNode } from "react";
import { Modal } from "../../../platform/dialogs";
import { DialogFrame } from "../../../platform/dialogs/ui";
import { settings } from "../../../platform/settings";
import { PrivacyText } from "./PrivacyText";

/** A policy over whatever is on the screen. */
export function PolicyModal({ policy }: { policy: "privacy" | "terms" }): ReactNode {
  // Names the dialog, its header and the terms frame alike. PrivacyText gets no heading here,
  // since the header already shows this title.
  const title = policy === "terms" ? "Terms of Use" : "Privacy Policy";
  return (
    <DialogFrame className="policyModal" aria-label={title}>
      <div className="modal-content">
        <header className="modal-header">
          <h2 className="modal-title">{title}</h2>
          <button type="button" className="modal-close" aria-label="Close" onClick={() => Modal.hide()}>
            ×
          </button>
        </header>
        <div className="modal-body">
          {policy === "terms" ? (
            <iframe src={settings.termsDocumentUrl} title={title} className="termsFrame" />
          ) : (
            <PrivacyText />
          )}
        </div>
        <footer className="modal-footer">
          <button type="button" className="btn btn-secondary" onClick={() => Modal.hide()} data-autofocus>
            Close
          </button>
        </footer>
      </div>
    </DialogFrame>
  );
}
