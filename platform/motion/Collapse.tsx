/*
 * Folds its contents open and shut by animating the height between 0 and the measured height of
 * the contents. A change of `open` starts the layout effect, and once a closing has finished,
 * `present` takes the box out of the page. The first drawing does not move.
 */
import { useLayoutEffect, useRef, useState } from "react";
import type { HTMLAttributes, ReactNode } from "react";
import { animate } from "./animate";

interface CollapseProps extends HTMLAttributes<HTMLDivElement> {
  open: boolean;
  children: ReactNode;
}

const collapseMs = 300;

/** Animates its height. Its contents exist while any of it can be seen. */
export function Collapse({ open, children, ...attributes }: CollapseProps): ReactNode {
  const element = useRef<HTMLDivElement>(null);
  const first = useRef(true);
  const [present, setPresent] = useState(open);
  // Set while drawing, so that the box is there for the layout effect to measure.
  if (open && !present) setPresent(true);
  useLayoutEffect(() => {
    const box = element.current;
    if (first.current || !box) {
      first.current = false;
      return;
    }
    const sizes = [{ height: "0px" }, { height: `${box.scrollHeight}px` }];
    const moving = animate(box, open ? sizes : sizes.reverse(), { ms: collapseMs, hold: !open });
    let current = true;
    void moving.done.then(() => {
      // Stopping also settles `done`, so without `current` a closing cut short by reopening would
      // still remove the box.
      if (current && !open) setPresent(false);
    });
    return () => {
      current = false;
      moving.stop();
    };
  }, [open]);
  if (!present) return null;
  return (
    <div {...attributes} ref={element} style={{ overflow: "hidden", ...attributes.style }} inert={!open}>
      {children}
    </div>
  );
}
