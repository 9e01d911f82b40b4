import { Dependency } from "../../platform/reactive";
import { Crnt } from "./Crnt";

const panels = new Map([
  ["keyboardEditHelpSidebar", false],
  ["notesArea", false],
]);
const changed = new Dependency();

function set(name: string, visible: boolean): void {
  panels.set(name, visible);
  changed.changed();
}

/** Which panels stand to the right of the chart, in the order in which they were first known. */
export const songSidebar = {
  visible(name: string): boolean {
    changed.depend();
    return panels.get(name) ?? false;
  },

  show: (name: string) => set(name, true),

  hide: (name: string) => set(name, false),

  toggle: (name: string) => set(name, !panels.get(name)),

  /** Nothing beside an empty chart. */
  templatesRight(): string[] | undefined {
    if (!Crnt.song()?.sections.reactive().length) return undefined;
    changed.depend();
    return [...panels].flatMap(([name, visible]) => (visible ? [name] : []));
  },
};
