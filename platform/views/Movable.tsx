import { useLayoutEffect, useState } from "react";
import type { ReactNode } from "react";
import { createPortal } from "react-dom";

/** Contents that move alive from one element to another: their host is moved, they are not built anew. */
export function Movable({ to, children }: { to: Element | null; children: ReactNode }): ReactNode {
  const [host] = useState(() => {
    const element = document.createElement("div");
    element.style.display = "contents";
    return element;
  });
  useLayoutEffect(() => {
    to?.append(host);
    return () => host.remove();
  }, [to, host]);
  return createPortal(children, host);
}
