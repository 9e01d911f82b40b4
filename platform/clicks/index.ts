type ClickHandler = (element: HTMLElement, event: MouseEvent) => void;

/** Catches clicks on all elements that match, now and later, after the handlers of components. */
export function onGlobalClick(selector: string, handler: ClickHandler): () => void {
  return listen(selector, handler, false);
}

/** Before all other handlers: a click that one of them stops still counts. */
export function onEveryClick(selector: string, handler: ClickHandler): () => void {
  return listen(selector, handler, true);
}

function listen(selector: string, handler: ClickHandler, capture: boolean): () => void {
  const onClick = (event: MouseEvent) => {
    const element = event.target instanceof Element ? event.target.closest<HTMLElement>(selector) : null;
    if (element) handler(element, event);
  };
  document.addEventListener("click", onClick, { capture });
  return () => document.removeEventListener("click", onClick, { capture });
}
