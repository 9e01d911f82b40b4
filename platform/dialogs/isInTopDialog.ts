/** True unless another dialog lies over the element: keys belong to the one on top. */
export function isInTopDialog(element: Element): boolean {
  const top = [...document.querySelectorAll(".modal")].at(-1);
  return !top || top.contains(element);
}
