const listeners = new WeakMap<HTMLTextAreaElement, () => void>();

function fit(area: HTMLTextAreaElement): void {
  area.style.height = "auto";
  const borders = area.offsetHeight - area.clientHeight;
  area.style.height = `${area.scrollHeight + borders}px`;
}

function stop(area: HTMLTextAreaElement): void {
  const onInput = listeners.get(area);
  if (onInput) area.removeEventListener("input", onInput);
  listeners.delete(area);
}

/** Element action: the height of a text area follows what is typed. */
export function autosizingTextarea(area: HTMLTextAreaElement): { destroy(): void } {
  const onInput = () => fit(area);
  stop(area);
  listeners.set(area, onInput);
  area.addEventListener("input", onInput);
  area.style.overflowY = "hidden";
  area.style.resize = "none";
  fit(area);
  return { destroy: () => stop(area) };
}

/** For a text that was not typed, or an area that has just come into sight. */
autosizingTextarea.update = fit;
autosizingTextarea.destroy = stop;
