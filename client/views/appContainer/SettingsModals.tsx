/*
 * Puts three settings menus, for a band, the editor and a song section, into one shared dialog
 * frame. Each exported component gives SettingsFrame a class and a label and renders a named
 * template inside it. The frame handles closing, and the band and section templates are rendered
 * only when their band or song is present.
 */
import type { ReactNode } from "react";
import type { Band } from "../../../imports/band/Band";
import type { Song } from "../../../imports/chart/Song";
import { Modal } from "../../../platform/dialogs";
import { DialogFrame } from "../../../platform/dialogs/ui";
import { Template, view } from "../../../platform/views";

interface FrameProps {
  className: string;
  label: string;
  "data-preset-mode"?: string;
  children: ReactNode;
}

/** A dialog around the settings of a subsystem; anything in it of the class "js-close" closes it. */
function SettingsFrame({ label, children, ...props }: FrameProps): ReactNode {
  // Clicks bubble up from the template to this one handler, so a menu needs no close callback.
  // Using closest means that a click on an icon inside the "js-close" element counts too.
  const closeWith = (element: EventTarget) => {
    if (element instanceof Element && element.closest(".js-close")) Modal.hide();
  };
  return (
    <DialogFrame {...props} aria-label={label}>
      <div className="modal-content" onClick={({ target }) => closeWith(target)}>
        {children}
      </div>
    </DialogFrame>
  );
}

export const BandSettingsModal = view(({ band }: { band?: Band }) => (
  <SettingsFrame className="bandSettingsModal" label="Band settings" data-preset-mode={band?.presetMode()}>
    {band && <Template name="BandSettingsMenu" data={{ band }} />}
  </SettingsFrame>
));

export const EditorSettingsModal = view(() => (
  <SettingsFrame className="editorSettingsModal" label="Editor settings">
    <Template name="EditorSettingsMenu" />
  </SettingsFrame>
));

/**
 * The guard tests only the song, so section index 0 reaches the menu like any other.
 */
export const SectionSettingsModal = view(({ song, sectionIndex }: { song?: Song; sectionIndex: number }) => (
  <SettingsFrame className="sectionSettingsModal" label="Section settings">
    {song && <Template name="SectionSettingsMenu" data={{ song, sectionIndex }} />}
  </SettingsFrame>
));
