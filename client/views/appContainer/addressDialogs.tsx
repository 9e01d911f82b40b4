/*
 * Ties names from the address to dialog templates and draws the inside of the dialog so named.
 * AddressDialogContents looks the name up in addressDialogs, adds a header if the entry has a
 * title, and renders the template below it. Closing is left to the callback that the caller passes
 * in.
 */
import type { ReactNode } from "react";
import { Template } from "../../../platform/views";

interface AddressDialogEntry {
  template: string;
  /**
   * Without a title the whole header is left out, and the × button with it, as for
   * "typeform-survey".
   */
  title?: string;
  className: string;
}

/** The dialogs that the address can name by "modal". */
export const addressDialogs: Record<string, AddressDialogEntry> = {
  "advanced-settings": {
    template: "advancedSettingsPanel",
    title: "Advanced Settings",
    className: "advancedSettingsModal",
  },
  "offline-settings": {
    template: "offlineSettingsPanel",
    title: "Offline Mode",
    className: "offlineSettingsModal",
  },
  "typeform-survey": { template: "typeformSurveyContainer", className: "typeformSurveyModal" },
};

export function AddressDialogContents({ name, close }: { name: string; close: () => void }): ReactNode {
  // The name must be a key of addressDialogs: an unknown one has no entry to take apart, and this
  // line would throw.
  const { template, title } = addressDialogs[name]!;
  return (
    <div className="modal-content">
      {title && (
        <header className="modal-header">
          <h2 className="modal-title">{title}</h2>
          <button type="button" className="modal-close" aria-label="Close" onClick={close}>
            ×
          </button>
        </header>
      )}
      <div className="modal-body">
        <Template name={template} />
      </div>
    </div>
  );
}
