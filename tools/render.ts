import { readFileSync, writeFileSync } from "node:fs";
import { parseArgs } from "node:util";
import { publicSongs } from "../imports/testing/publicSongs";
import { ensureSounds } from "../sounds/build";
import type { SerializedSong } from "../types/SerializedSong";
import { renderSong } from "./render/renderSong";
import { wavFile } from "./render/wavFile";

const usage = `npm run render -- SONG [--preset ID] [--bpm 90] [--key Am] [--rounds 2] [--out FILE.wav]

SONG is a song file, or the id or a part of the name of a song of the public library.`;

function findSong(wanted: string): SerializedSong {
  if (wanted.endsWith(".json")) return JSON.parse(readFileSync(wanted, "utf8")) as SerializedSong;
  const found = publicSongs().find(
    ({ _id, name }) => _id === wanted || name.toLowerCase().includes(wanted.toLowerCase()),
  );
  if (!found) throw new Error(`There is no song "${wanted}" in the public library`);
  return found;
}

const { positionals, values } = parseArgs({
  allowPositionals: true,
  options: {
    preset: { type: "string" },
    bpm: { type: "string" },
    key: { type: "string" },
    rounds: { type: "string" },
    out: { type: "string" },
  },
});
const wanted = positionals.join(" ");
if (!wanted) {
  console.error(usage);
  process.exit(1);
}
const song = findSong(wanted);
await ensureSounds();
const sound = await renderSong(song, {
  bpm: values.bpm === undefined ? undefined : Number(values.bpm),
  key: values.key,
  preset: values.preset,
  rounds: Number(values.rounds ?? 1),
});
const file = values.out ?? `${song.name.replaceAll("/", "-")}.wav`;
writeFileSync(file, wavFile(sound));
console.log(`${file}: ${(sound.left.length / sound.sampleRate).toFixed(1)} s`);
process.exit();
