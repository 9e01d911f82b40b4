/*
 * Shares one open id from the accordion with its items through a context, so that opening one item
 * closes another without the items knowing of each other. A click sets the item's own id, or null
 * if it was open, and each item works out its state from the shared id when it renders.
 */
import { createContext, useContext, useId, useState } from "react";
import type { ReactNode } from "react";
import type { Message } from "../../platform/dialogs";
import { Collapse } from "../../platform/motion";
import { MessageText } from "../../platform/views";

interface OpenItem {
  /** Undefined until someone has opened or closed an item. */
  id: string | null | undefined;
  set(id: string | null): void;
}

const Around = createContext<OpenItem | null>(null);

/** Holds items of which one is open at a time. */
export function Accordion({ children }: { children: ReactNode }): ReactNode {
  const [id, set] = useState<string | null | undefined>(undefined);
  return (
    <Around value={{ id, set }}>
      <div className="accordion">{children}</div>
    </Around>
  );
}

interface AccordionItemProps {
  id?: string;
  header: Message;
  startExpanded?: boolean;
  children: ReactNode;
}

export function AccordionItem({
  id,
  header,
  startExpanded = false,
  children,
}: AccordionItemProps): ReactNode {
  const accordion = useContext(Around);
  if (!accordion) throw new Error("An accordion item stands only in an accordion");
  // Called even when an id is given, because hooks must run in the same order on every render.
  const ownId = useId();
  const itemId = id ?? ownId;
  // Until the first click each item follows its own startExpanded. After that only the shared id
  // counts: if A and B both start open, closing A sets null, which closes B too.
  const isOpen = accordion.id === undefined ? startExpanded : accordion.id === itemId;
  const state = isOpen ? "expanded" : "collapsed";
  return (
    <article className={`accordionItem ${state}`}>
      <h3>
        <button
          type="button"
          id={`aHeading_${itemId}`}
          className={`accordionItem-heading ${state}`}
          aria-expanded={isOpen}
          aria-controls={`aBody_${itemId}`}
          onClick={() => accordion.set(isOpen ? null : itemId)}
        >
          <MessageText message={header} />
          <i className="qmi qmi-chevron-right" aria-hidden />
        </button>
      </h3>
      <div id={`aBody_${itemId}`} role="region" aria-labelledby={`aHeading_${itemId}`}>
        <Collapse open={isOpen}>
          <div className="accordionItem-content">{children}</div>
        </Collapse>
      </div>
    </article>
  );
}
