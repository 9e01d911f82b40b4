/** Strings are numbered from 6 (low E) to 1; a voicing has one character for each, low E first. */
export interface NeckPosition {
  string: number;
  fret: number;
}

/** Pitch classes of the open strings, low E first. */
export const openStringChromas: readonly number[] = [4, 9, 2, 7, 11, 4];

export const notPlayed = "_";

/** The low string tuned down a whole tone, played open. */
const dropped = "D";
const droppedFret = -2;

export function characterOfString(strings: string, string: number): string {
  return strings[6 - string]!;
}

export function fretOfCharacter(character: string): number | undefined {
  if (character === notPlayed) return undefined;
  return character === dropped ? droppedFret : parseInt(character, 16);
}

export function characterOfFret(fret: number): string {
  if (fret === droppedFret) return dropped;
  if (!(fret >= 0 && fret <= 15)) throw new Error(`Invalid fret number ${fret}`);
  return fret.toString(16);
}

/**
 * One semitone above the dropped low string there is neither a fret nor a sample: the note is played an
 * octave higher, on the D string.
 */
export function playable({ string, fret }: NeckPosition): NeckPosition {
  return string === 6 && fret === -1 ? { string: 4, fret: 1 } : { string, fret };
}

/** Walks up or down the neck by semitones, staying within five frets of the capo. For bass notes. */
export function shiftStringFret(
  { string, fret }: NeckPosition,
  steps: number,
  { capo, dropD }: { capo: number; dropD?: boolean },
): NeckPosition {
  const direction = Math.sign(steps);
  for (let step = 0; step < Math.abs(steps); step++) {
    fret += direction;
    if (fret >= capo + 5) {
      fret -= 5;
      string--;
    } else if (fret < capo && string < 6) {
      fret += 5;
      string++;
    }
    // Below the lowest note it goes on an octave higher.
    if (string === 6 && fret < (dropD ? capo - 2 : capo)) {
      fret += 2;
      string = 4;
    }
  }
  return { string, fret };
}
