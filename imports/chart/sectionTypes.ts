import type { SectionType } from "../../types/SerializedSong";

/** What the section editor offers. Stored songs may also hold "sf" and "sl": not the first, not the last time. */
export const sectionTypes: readonly {
  id: SectionType | "";
  name: string;
  label: string;
  description: string;
}[] = [
  {
    id: "",
    name: "Every time",
    label: "",
    description: "Quaver Mill will always play this section.",
  },
  {
    id: "i",
    name: "First time only",
    label: "first time only",
    description: "This section will only be played the first time through the song, like an intro.",
  },
  {
    id: "o",
    name: "Last time only *",
    label: "last time only",
    description:
      "This section will only be played the last time through the song, like an outro, IF Auto-Finish is enabled and is ending the song.",
  },
];
