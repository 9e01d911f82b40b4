/**
 * Turns an element's computed style into functions from progress to style: opacity, and for the
 * sliding kinds also sizes or an offset. Each type reads the element once, when it is called, and
 * `describe` adds the timing defaults. Whoever plays the description applies `easing` first and
 * passes the outcome to `style`.
 */
export interface TransitionOptions {
  delay?: number;
  duration?: number;
  easing?: (t: number) => number;
}

export interface TransitionDescription {
  delay: number;
  duration: number;
  easing: (t: number) => number;
  /** The element's style at progress p: 0 is gone, 1 is itself. */
  style(p: number): Record<string, string>;
}

export type TransitionType = (element: Element, options?: TransitionOptions) => TransitionDescription;

/**
 * Starts fast and ends slowly: 0 gives 0, 0.5 gives 0.875 and 1 gives 1.
 */
const cubicOut = (t: number) => (t - 1) ** 3 + 1;

const verticalSizes = [
  "height",
  "paddingTop",
  "paddingBottom",
  "marginTop",
  "marginBottom",
  "borderTopWidth",
  "borderBottomWidth",
] as const;

const horizontalSizes = [
  "width",
  "minWidth",
  "paddingLeft",
  "paddingRight",
  "marginLeft",
  "marginRight",
  "borderLeftWidth",
  "borderRightWidth",
] as const;

/** Opens an element downwards from nothing while fading it in. */
export const slideFade: TransitionType = (element, options) => collapsing(element, verticalSizes, options);

/** The same sideways. */
export const slideFadeHorizontal: TransitionType = (element, options) =>
  collapsing(element, horizontalSizes, options);

export const fade: TransitionType = (element, options) => {
  const { opacity } = getComputedStyle(element);
  // Scales the element's own opacity, so one styled at 0.5 has 0.25 at p 0.5 and ends at 0.5
  // rather than 1.
  return describe(options, (p) => ({ opacity: String(p * Number(opacity)) }));
};

/** Comes from a little below while fading in. */
export const fly: TransitionType = (element, options) => {
  const { opacity } = getComputedStyle(element);
  // The offset shrinks from 20px at p 0 through 10px at 0.5 to none at 1.
  return describe(options, (p) => ({
    opacity: String(p * Number(opacity)),
    transform: `translateY(${(1 - p) * 20}px)`,
  }));
};

function collapsing(
  element: Element,
  names: readonly (keyof CSSStyleDeclaration & string)[],
  options?: TransitionOptions,
): TransitionDescription {
  const computed = getComputedStyle(element);
  const opacity = Number(computed.opacity);
  // What is no number of pixels (a width of "auto") stays as it is.
  const sizes = names
    .map((name) => [name, parseFloat(String(computed[name as keyof CSSStyleDeclaration]))] as const)
    .filter(([, size]) => !Number.isNaN(size));
  // A height of 80px is 20px at p 0.25. Overflow is hidden so that the contents do not stick out
  // of the smaller box.
  return describe(options, (p) => ({
    overflow: "hidden",
    opacity: String(p * opacity),
    ...Object.fromEntries(sizes.map(([name, size]) => [name, `${p * size}px`])),
  }));
}

function describe(
  { delay = 0, duration = 400, easing = cubicOut }: TransitionOptions = {},
  style: TransitionDescription["style"],
): TransitionDescription {
  return { delay, duration, easing, style };
}
