/** Without characters that file systems refuse. */
export function recordingFileName(title: string, bpm: number | undefined): string {
  const safe = title.replaceAll("/", " - ").replace(/[\\/:"*?<>|]+/g, "");
  return `QM - ${safe}${bpm === undefined ? "" : ` - ${bpm} BPM`}.mp3`;
}
