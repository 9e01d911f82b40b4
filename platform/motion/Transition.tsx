import { Children, cloneElement, isValidElement, useLayoutEffect, useState } from "react";
import type { ReactElement, ReactNode, Ref } from "react";
import { runTransition } from "./runTransition";
import type { Animating } from "./animate";
import type { TransitionOptions, TransitionType } from "./transitions";

type Child = ReactElement<{ ref?: Ref<Element> }>;

/**
 * Its children enter and leave by the transition, keyed ones each by themselves. Nothing moves at the first
 * drawing or when the parent goes. A child passes `ref` on to its element.
 */
export function Transition({
  type,
  options,
  children,
}: {
  type: TransitionType;
  options?: TransitionOptions;
  children: ReactNode;
}): ReactNode {
  const [stage] = useState(() => new Stage());
  stage.play = (element, direction) => runTransition(element, type(element, options), direction);
  useLayoutEffect(() => {
    stage.isOpen = true;
    return () => {
      stage.isOpen = false;
    };
  }, [stage]);
  return Children.map(children, (child) => {
    if (!isValidElement(child)) return child;
    const { key, props } = child as Child;
    return cloneElement(child as Child, { ref: stage.refFor(key ?? "", props.ref) });
  });
}

class Stage {
  /** Between the first drawing and the end of the parent. */
  isOpen = false;
  play: (element: Element, direction: "enter" | "leave") => Animating = () => {
    throw new Error("Nothing is drawn yet");
  };
  /** A callback that stays the same, or React would take every redraw for a change of element. */
  private readonly refs = new Map<string, (element: Element | null) => void | (() => void)>();
  private readonly present = new WeakSet<Element>();
  private readonly ownRefs = new Map<string, Ref<Element> | undefined>();

  refFor(key: string, own: Ref<Element> | undefined) {
    this.ownRefs.set(key, own);
    let ref = this.refs.get(key);
    if (!ref) this.refs.set(key, (ref = (element) => this.attach(key, element)));
    return ref;
  }

  private attach(key: string, element: Element | null): void | (() => void) {
    if (!element) return;
    const detachOwn = attachRef(this.ownRefs.get(key), element);
    const entering = this.isOpen && !this.present.has(element) ? this.play(element, "enter") : undefined;
    this.present.add(element);
    return () => {
      detachOwn();
      const { parentNode, nextSibling } = element;
      if (!this.isOpen || !parentNode) return;
      // Whether the element really goes shows when React has finished.
      queueMicrotask(() => {
        if (element.isConnected) return;
        entering?.stop();
        if (this.isOpen && parentNode.isConnected) this.leave(element, parentNode, nextSibling);
      });
    };
  }

  /** The element itself ends at once; a lifeless copy plays the exit. */
  private leave(element: Element, parent: ParentNode, next: ChildNode | null): void {
    const copy = element.cloneNode(true) as Element;
    for (const each of [copy, ...copy.querySelectorAll("[id]")]) each.removeAttribute("id");
    copy.setAttribute("inert", "");
    copy.setAttribute("data-leaving", "");
    parent.insertBefore(copy, next?.parentNode === parent ? next : null);
    void this.play(copy, "leave").done.then(() => copy.remove());
  }
}

function attachRef(ref: Ref<Element> | undefined, element: Element): () => void {
  if (typeof ref === "function") {
    const detach = ref(element);
    return typeof detach === "function" ? detach : () => void ref(null);
  }
  if (ref) ref.current = element;
  return () => {
    if (ref) ref.current = null;
  };
}
