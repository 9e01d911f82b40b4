import { useState } from "react";
import type { ReactNode } from "react";
import { router } from "../router";
import { view } from "../views";
import { ModalFrame } from "./ModalFrame";

interface AddressDialogProps {
  /** The names it knows; every other closes it. */
  names: readonly string[];
  className?(name: string): string;
  children(name: string, close: () => void): ReactNode;
}

/** The dialog that the address names by "modal". Closing it only changes the address, and that closes it. */
export const AddressDialog = view(({ names, className, children }: AddressDialogProps) => {
  const query = router.query("modal");
  const asked = query !== undefined && names.includes(query) ? query : undefined;
  const [drawn, setDrawn] = useState<string | undefined>(undefined);
  const [replaces, setReplaces] = useState(false);
  if (asked && asked !== drawn) {
    setReplaces(drawn !== undefined);
    setDrawn(asked);
  }
  if (!drawn) return null;
  const close = () => router.setQuery({ modal: null });
  return (
    <ModalFrame
      key={drawn}
      open={asked === drawn}
      withoutAnimation={replaces}
      className={className?.(drawn)}
      onBackdrop={close}
      onEscape={close}
      onHidden={() => setDrawn(undefined)}
    >
      {children(drawn, close)}
    </ModalFrame>
  );
});
