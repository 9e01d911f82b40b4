/*
 * Sizes are first measured when one is read in a browser, and each media query gets its listener
 * when first asked. From then on window events write into shared reactive values that later
 * readings take.
 */
import { ReactiveMap, ReactiveValue } from "../reactive";

const width = new ReactiveValue(0);
const height = new ReactiveValue(0);
const media = new ReactiveMap<string, boolean>();
let watching = false;

/** The window's size and media matches, reactive. */
export const viewport = {
  width(): number {
    watch();
    return width.get();
  },

  height(): number {
    watch();
    return height.get();
  },

  matches(query: string): boolean {
    if (typeof matchMedia !== "function") return false;
    const known = media.get(query);
    if (known !== undefined) return known;
    const list = matchMedia(query);
    list.addEventListener("change", () => media.set(query, list.matches));
    media.set(query, list.matches);
    return list.matches;
  },
};

function watch(): void {
  // One listener serves all readers; without a window both sizes stay 0.
  if (watching || typeof window === "undefined") return;
  watching = true;
  const measure = () => {
    width.set(window.innerWidth);
    height.set(window.innerHeight);
  };
  measure();
  window.addEventListener("resize", measure);
}
