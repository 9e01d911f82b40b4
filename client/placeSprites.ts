import brand from "./sprites/brand.svg?raw";
import symbols from "./sprites/svg-symbols.svg?raw";

/** Puts the drawings into the page that every icon refers to. */
export function placeSprites(): void {
  document.body.insertAdjacentHTML("beforeend", brand + symbols);
}
