import { createContext, useContext, useLayoutEffect } from "react";
import type { HTMLAttributes, ReactNode } from "react";
import { anyDropdownOpen } from "../popups/openPopups";
import { view } from "../views";
import { Modal } from "./Modal";
import type { OpenModal } from "./Modal";
import { ModalFrame } from "./ModalFrame";

/** The dialog that is being drawn; `ModalHost` gives it. */
export const DrawnModal = createContext<OpenModal | null>(null);

interface DialogFrameProps extends HTMLAttributes<HTMLDivElement> {
  dialogClassName?: string;
  /** The dialog is in preset mode: some backdrops do nothing meanwhile. */
  "data-preset-mode"?: string;
  onShown?(): void;
  /** False refuses the closing. */
  onHide?(): boolean | void;
  onHidden?(): void;
  children: ReactNode;
}

/** What every template shown by `Modal` draws itself in. */
export const DialogFrame = view(({ onHide, onHidden, ...props }: DialogFrameProps) => {
  const modal = useContext(DrawnModal);
  if (!modal) throw new Error("A dialog frame stands only in what Modal shows");
  const { backdrop = true, keyboard = true } = modal.options;
  useLayoutEffect(() => {
    modal.mayHide = () => onHide?.() !== false;
  });
  return (
    <ModalFrame
      {...props}
      open={!modal.closing.get()}
      onBackdrop={() => {
        if (backdrop === "static") return;
        const isHeld = anyDropdownOpen() || !!props["data-preset-mode"];
        if (backdrop === true || !isHeld) Modal.hide();
      }}
      onEscape={() => keyboard && Modal.hide()}
      onHidden={() => {
        onHidden?.();
        Modal.finish(modal);
      }}
    />
  );
});
