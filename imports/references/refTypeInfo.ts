/** The kinds of reference, in the order they are offered. `forVideo`: a video can be one. */
export const refTypeInfo: readonly { id: "r" | "l" | "w" | "o"; forVideo?: true; name: string }[] = [
  { id: "r", forVideo: true, name: "Recording" },
  { id: "l", forVideo: true, name: "Lesson" },
  { id: "w", name: "Lyrics" },
  { id: "o", forVideo: true, name: "Other" },
];
