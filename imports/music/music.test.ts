/*
 * Pins down how chord text is read, moved, named and rendered, and how keys and tempos are
 * converted. The cases are largely rows of input and expected text compared as strings, so the
 * spelling of a note counts as much as its pitch. The scale and chord-type tables are instead held
 * against chromaForNote and plain numeric order.
 */
import { describe, expect, it } from "vitest";
import { Chord } from "./Chord";
import { chordTypeDefinitions } from "./chordTypeDefinitions";
import { chromaticScales } from "./chromaticScales";
import { commonCapoPositionsForKey, migrateOldKeyStyle, smartDefaultCapoForKey } from "./keys";
import { chromaForNote } from "./notes";
import { bpmToTpm, tpmToBpm } from "./tempo";

// A dash after the root reads as a flat and a second letter as the bass; a slash or flat with
// nothing after it is dropped.
it.each([
  ["B-7", "Bb7"],
  ["E-/G#", "Eb/G#"],
  ["CE", "C/E"],
  ["Am7G", "Am7/G"],
  ["C/", "C"],
  ["C7b", "C7"],
  ["F#m", "F#m"],
  ["C^13/Bb", "C^13/Bb"],
])("%s reads as %s", (text, printed) => expect(new Chord(text).toString()).toBe(printed));

it.each([
  ["", "Tried to instantiate null chord"],
  ["c", "Bad chord: c"],
  ["H7", "Bad chord: H7"],
])("%j is no chord", (text, message) => expect(() => new Chord(text)).toThrow(message));

describe("moving a chord", () => {
  // The key decides how a moved root is spelled: C up one is C# in A but Db in C. Zero steps leave
  // C# as it is, even in Db.
  it.each([
    ["C", 1, "A", "C#"],
    ["C", 1, "C", "Db"],
    ["Bb7/D", 2, "C", "C7/E"],
    ["C#", 0, "Db", "C#"],
    ["C", -1, "Gm", "B"],
  ])("%s by %i in %s is %s", (text, steps, key, expected) => {
    const moved = new Chord(text).shift(steps, key);
    expect([moved.toString(), moved.key]).toEqual([expected, key]);
  });

  it("takes root and bass apart, and transposes from key to key", () => {
    expect(new Chord("D/F#").shiftRoot(1, "D").toString()).toBe("Eb/F#");
    expect(new Chord("C", "G").shiftBassNote(3).toString()).toBe("C");
    expect(new Chord("G/B", "G").transpose("A").toString()).toBe("A/C#");
    expect(() => new Chord("G").shift(1)).toThrow("Tried to shift chord (G) without setting key");
    expect(() => new Chord("G").transpose("A")).toThrow("without setting the key first");
    expect(() => new Chord("G").shift(1, "x")).toThrow("Key (x) not valid for chord G");
  });
});

it("degrees are named as the chord, or else the key, spells them", () => {
  const degree = (text: string, key: string) => {
    const { number, accidental = "" } = new Chord(text, key).getInterval();
    return number + accidental;
  };
  expect(["Bb7", "F#", "Db", "Ab"].map((text) => degree(text, "C"))).toEqual(["7b", "4#", "2b", "6b"]);
  // G lies ten semitones above A, one short of the major seventh, hence 7b.
  expect(["C#", "G"].map((text) => degree(text, "A"))).toEqual(["3", "7b"]);
  expect(new Chord("F#/A#", "C").getBassInterval()).toMatchObject({ number: 6, sharp: true });
});

it("renders letters, numbers and numerals", () => {
  expect(new Chord("Bbm7/F").toHtml()).toBe(
    'B<span class="flat">&#x266d;</span><span class="minor">m</span><span class="seven">7</span><span class="bass">/F</span>',
  );
  expect(new Chord("D/F#", "C").toHtml("numbers")).toBe(
    '2<span class="bass">/5<span class="flat">&#x266d;</span></span>',
  );
  expect(new Chord("Am7", "C").toHtml("roman")).toBe(
    '<span class="romanMinor" aria-label="minor">vi</span><span class="seven">7</span>',
  );
  expect(new Chord("C7b9").toHtml()).toBe('C<span class="unknown">?</span>');
});

it("speaks", () => {
  expect(["Bbm7", "A", "C7b5"].map((text) => new Chord(text).toAria())).toEqual([
    "b flat minor seven",
    "a,  ",
    "c  seven flat five",
  ]);
});

it("every scale goes up by semitones, and every chord type has its tones in order", () => {
  for (const [root, notes] of chromaticScales)
    notes.forEach((note, step) =>
      expect(`${root} ${chromaForNote(note)}`).toBe(`${root} ${(chromaForNote(root) + step) % 12}`),
    );
  // Without these counts the loops would also pass on empty tables.
  expect([chromaticScales.size, chordTypeDefinitions.size]).toEqual([21, 37]);
  // toSorted works on a copy; sorting in place would change the table and make the comparison
  // always succeed.
  for (const { intervals } of chordTypeDefinitions.values())
    expect(intervals).toEqual(intervals.toSorted((a, b) => a - b));
});

// With an "m" in the code the first letter gets a sharp, otherwise the second gets a flat. F#m
// matches neither old form and comes back unchanged.
it.each([
  ["CD", "Db"],
  ["CDm", "C#m"],
  ["ABm", "A#m"],
  ["B-", "Bb"],
  ["E-m", "Ebm"],
  ["F#m", "F#m"],
])("the old key %s is %s", (old, key) => expect(migrateOldKeyStyle(old)).toBe(key));

it("suggests capos by pitch class", () => {
  // Both spellings have chroma 1 and so share a row of capoFrets.
  expect([commonCapoPositionsForKey("Db"), commonCapoPositionsForKey("C#m")]).toEqual([
    [1, 4, 6],
    [1, 4, 6],
  ]);
  expect([smartDefaultCapoForKey("B"), smartDefaultCapoForKey(undefined)]).toEqual([4, 0]);
});

it("counts beats as the metre does", () => {
  // The factors are 2, 1 and 3 ticks a beat; the first two come from user preferences, so other
  // values there would change the result.
  const tpm = (["4/4", "3/4", "6/8"] as const).map((timeSignature) => bpmToTpm({ bpm: 120, timeSignature }));
  expect(tpm).toEqual([240, 120, 360]);
  // 361 / 3 is rounded to a whole 120 for metres in eighths, while 241 / 2 below keeps its half.
  expect(tpmToBpm({ tpm: 361, timeSignature: "6/8" })).toBe(120);
  expect(tpmToBpm({ tpm: 241, timeSignature: "4/4" })).toBe(120.5);
  expect(() => bpmToTpm({ bpm: 1, timeSignature: "2/4" as never })).toThrow("Invalid time signature: 2/4");
});
