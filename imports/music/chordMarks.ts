/** A mark of a chord's type: its style class and its text, or the marks within it. */
export type ChordMark = readonly [className: string, content: string | readonly ChordMark[]];

/**
 * The signs are written here as characters; `chordHtml` turns those in its own table into
 * references.
 */
export const sharpMark: ChordMark = ["sharp", "♯"];
export const flatMark: ChordMark = ["flat", "♭"];
/**
 * One shared object for all minor types. Roman numerals leave it out by identity, so an equal copy
 * in the table would still be shown.
 */
export const minorMark: ChordMark = ["minor", "m"];
export const unknownMark: ChordMark = ["unknown", "?"];

/**
 * Just the triangle; the number is a mark of its own, so "^" is written as Δ and 7, and "^9" as Δ
 * and 9.
 */
const maj7: ChordMark = ["maj7", "Δ"];
const six: ChordMark = ["six", "6"];
const seven: ChordMark = ["seven", "7"];
const nine: ChordMark = ["nine", "9"];
const eleven: ChordMark = ["eleven", "11"];
const thirteen: ChordMark = ["thirteen", "13"];
/**
 * Has the style class of `nine` but its own text, so both look alike.
 */
const sixNine: ChordMark = ["nine", "6/9"];
const diminished: ChordMark = ["diminished", "°"];
const augmented: ChordMark = ["augmented", "+"];

/**
 * Nests two marks so that word and number can be styled apart: "4" gives class "sus4" around "sus"
 * and "4".
 */
function suspended(number: string): ChordMark {
  return [
    "sus" + number,
    [
      ["sus-word", "sus"],
      ["sus-num", number],
    ],
  ];
}

/** The marks of each type, in the order written. Types that aren't here are unknown to short renderings. */
export const chordTypeMarks: ReadonlyMap<string, readonly ChordMark[]> = new Map<string, ChordMark[]>([
  ["", []],
  ["m", [minorMark]],
  ["6", [six]],
  ["^", [maj7, seven]],
  ["^9", [maj7, nine]],
  ["^13", [maj7, thirteen]],
  ["69", [sixNine]],
  ["7", [seven]],
  ["9", [nine]],
  ["13", [thirteen]],
  ["7s", [["seven", "7sus"]]],
  ["11", [eleven]],
  ["9s", [["nine", "9sus"]]],
  ["13s", [["thirteen", "13sus"]]],
  ["m7", [minorMark, seven]],
  ["m6", [minorMark, six]],
  ["m^", [minorMark, maj7, seven]],
  ["m9", [minorMark, nine]],
  ["m11", [minorMark, eleven]],
  ["mb6", [minorMark, flatMark, six]],
  ["m^9", [minorMark, maj7, nine]],
  ["m69", [minorMark, sixNine]],
  ["o", [diminished, seven]],
  ["0", [["half-diminished", "ø"]]],
  ["+", [augmented]],
  ["o^", [diminished, maj7, seven]],
  ["o9", [diminished, nine]],
  ["+7", [augmented, seven]],
  ["5", [["five", "5"]]],
  ["2", [suspended("2")]],
  ["4", [suspended("4")]],
]);
