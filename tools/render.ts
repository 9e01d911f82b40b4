/*
 * Turns one song into a WAV file from the command line. The words that aren't options name the
 * song; findSong looks it up, renderSong plays it into memory, and wavFile packs the result for
 * writing. Input that can't be met is thrown as an InputError, which the handler at the end prints
 * as its message alone, while other errors are printed whole. Both end with exit code 1.
 */
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { parseArgs } from "node:util";
import { publicSongs } from "../imports/testing/publicSongs";
import { ensureSounds } from "../sounds/build";
import type { SerializedSong } from "../types/SerializedSong";
import { InputError } from "./render/InputError";
import { renderSong } from "./render/renderSong";
import { wavFile } from "./render/wavFile";

const usage = `npm run render -- SONG [--preset ID] [--bpm 90] [--key Am] [--rounds 2] [--out FILE.wav]

SONG is a song file, or the id or a part of the name of a song of the public library.`;

function findSong(wanted: string): SerializedSong {
  if (wanted.endsWith(".json")) {
    if (!existsSync(wanted)) throw new InputError(`There is no file "${wanted}"`);
    return JSON.parse(readFileSync(wanted, "utf8")) as SerializedSong;
  }
  // The first match in library order wins, so "grace" picks the first song whose name contains it,
  // in either case.
  const found = publicSongs().find(
    ({ _id, name }) => _id === wanted || name.toLowerCase().includes(wanted.toLowerCase()),
  );
  if (!found) throw new InputError(`There is no song "${wanted}" in the public library`);
  return found;
}

function positive(name: string, value: string | undefined): number | undefined {
  if (value === undefined) return undefined;
  // Written as a negated comparison so that NaN fails too: "abc", "0" and "-5" are all refused.
  if (!(Number(value) > 0)) throw new InputError(`--${name} wants a number above 0, not "${value}"`);
  return Number(value);
}

async function render(): Promise<void> {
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
  // Joins the words, so a name of several words needs no quotes.
  const wanted = positionals.join(" ");
  if (!wanted) throw new InputError(usage);
  const song = findSong(wanted);
  const options = {
    bpm: positive("bpm", values.bpm),
    key: values.key,
    preset: values.preset,
    rounds: positive("rounds", values.rounds),
  };
  // Has to come before renderSong, which reads the sound packages from disk.
  await ensureSounds();
  const sound = await renderSong(song, options);
  const file = values.out ?? `${song.name.replaceAll("/", "-")}.wav`;
  writeFileSync(file, wavFile(sound));
  console.log(`${file}: ${(sound.left.length / sound.sampleRate).toFixed(1)} s`);
}

try {
  await render();
  process.exit();
} catch (error) {
  console.error(error instanceof InputError ? error.message : error);
  process.exit(1);
}
