import { arrow, autoUpdate, computePosition, flip, offset, shift, size } from "@floating-ui/dom";
import type { Placement } from "@floating-ui/dom";
import { throttle } from "../timing";

export type { Placement };

const flipPadding = 22;
const windowMargin = 10;

export interface PlaceOptions {
  placement: Placement;
  distance?: number;
  /** Keeps up with a moving anchor. */
  follow?: boolean;
}

/** Keeps a box beside its anchor, on the other side when room runs short, and lets it grow out of its arrow. */
export function keepPlaced(anchor: Element, box: HTMLElement, options: PlaceOptions): () => void {
  const tip = box.querySelector<HTMLElement>(":scope > .popup-arrow");
  const update = () => void place(anchor, box, tip, options);
  if (!options.follow) return autoUpdate(anchor, box, update);
  const follow = throttle(update, followMs);
  const stop = autoUpdate(anchor, box, follow, { animationFrame: true });
  return () => {
    stop();
    follow.cancel();
  };
}

const followMs = 80;

async function place(
  anchor: Element,
  box: HTMLElement,
  tip: HTMLElement | null,
  { placement, distance = 0 }: PlaceOptions,
): Promise<void> {
  const found = await computePosition(anchor, box, {
    placement,
    strategy: "absolute",
    middleware: [
      offset(distance),
      flip({ padding: flipPadding }),
      shift({ padding: windowMargin / 2 }),
      size({
        apply: ({ elements }) => {
          elements.floating.style.maxWidth = `calc(100vw - ${windowMargin}px)`;
        },
      }),
      ...(tip ? [arrow({ element: tip, padding: 10 })] : []),
    ],
  });
  Object.assign(box.style, { left: `${found.x}px`, top: `${found.y}px` });
  box.dataset.placement = found.placement;
  const tipAt = found.middlewareData.arrow?.x ?? 0;
  if (tip) tip.style.left = `${tipAt}px`;
  const isAbove = found.placement.startsWith("top");
  box.style.transformOrigin = `${(tipAt + 8).toFixed(1)}px ${isAbove ? "100%" : "0%"}`;
}

export interface Corners {
  /** Which corner of the box lies on which corner of the anchor, such as "top left". */
  box: string;
  anchor: string;
}

/** Position only: no flip, no shift, no listening to scrolls. */
export function placeAt(element: HTMLElement, anchor: Element, corners: Corners): void {
  const base = element.offsetParent?.getBoundingClientRect() ?? new DOMRect();
  const from = anchor.getBoundingClientRect();
  const own = element.getBoundingClientRect();
  const x = (corner: string, width: number) =>
    corner.includes("left") ? 0 : corner.includes("right") ? width : width / 2;
  const y = (corner: string, height: number) =>
    corner.includes("top") ? 0 : corner.includes("bottom") ? height : height / 2;
  const left = from.left - base.left + x(corners.anchor, from.width) - x(corners.box, own.width);
  const top = from.top - base.top + y(corners.anchor, from.height) - y(corners.box, own.height);
  Object.assign(element.style, { left: `${left}px`, top: `${top}px` });
}
