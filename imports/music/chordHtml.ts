/*
 * Writes a chord as HTML in letters, degree numbers or Roman numerals. Letters come from the
 * chord's own spelling, while the other two ask it for its degree, which needs a key. In all three
 * the type is looked up in the table of marks, and each mark becomes a span that may hold further
 * spans.
 */
import type { Chord, ScaleDegree } from "./Chord";
import { chordTypeMarks, flatMark, minorMark, sharpMark, unknownMark } from "./chordMarks";
import type { ChordMark } from "./chordMarks";

/**
 * Indexed by degree minus one, so degree 5 finds "V".
 */
const numerals = ["I", "II", "III", "IV", "V", "VI", "VII"];

/** Characters that markup of older renderings wrote as references, and still does. */
const references: Record<string, string> = {
  "♯": "&#9839;",
  "♭": "&#x266d;",
  "°": "&deg;",
  ø: "&oslash;",
};

export function letterHtml(chord: Chord): string {
  const { letter, bassLetter } = chord;
  const bass = bassLetter
    ? span("bass", "/" + bassLetter + accidentalHtml(chord.bassSharp, chord.bassFlat))
    : "";
  return letter + accidentalHtml(chord.sharp, chord.flat) + typeHtml(chord.type) + bass;
}

export function numberHtml(chord: Chord): string {
  const interval = chord.getInterval();
  const bassInterval = chord.getBassInterval();
  const bass = bassInterval ? span("bass", "/" + degreeHtml(bassInterval)) : "";
  return degreeHtml(interval) + typeHtml(chord.type) + bass;
}

/** Minor chords are lower-case numerals, which says "minor" already. */
export function romanHtml(chord: Chord): string {
  const { number, sharp, flat } = chord.getInterval();
  const numeral = numerals[number - 1]!;
  const written = chord.minor
    ? `<span class="romanMinor" aria-label="minor">${numeral.toLowerCase()}</span>`
    : numeral;
  // The accidental stands before the numeral, whereas `degreeHtml` puts it after the number.
  return accidentalHtml(sharp, flat) + written + typeHtml(chord.type, { withoutMinor: true });
}

function degreeHtml({ number, sharp, flat }: ScaleDegree): string {
  return number + accidentalHtml(sharp, flat);
}

function accidentalHtml(sharp?: boolean, flat?: boolean): string {
  return sharp ? markHtml(sharpMark) : flat ? markHtml(flatMark) : "";
}

function typeHtml(type: string, { withoutMinor = false } = {}): string {
  // A major chord has an empty list and shows nothing; a type that is missing from the table shows
  // the unknown mark.
  const marks = chordTypeMarks.get(type) ?? [unknownMark];
  return marks
    .filter((mark) => !withoutMinor || mark !== minorMark)
    .map(markHtml)
    .join("");
}

/** All texts are our own, from the tables. */
function markHtml([className, content]: ChordMark): string {
  return span(
    className,
    typeof content === "string"
      ? [...content].map((character) => references[character] ?? character).join("")
      : content.map(markHtml).join(""),
  );
}

function span(className: string, content: string): string {
  return `<span class="${className}">${content}</span>`;
}
