/*
 * Holds the choice of on-beat bass notes and converts it to and from a compact stored form. The
 * constructor decodes one-letter codes into words and fills in defaults, and serialize does the
 * reverse, leaving defaults out. Changes never touch the instance: they go through the stored form
 * into a new one.
 */
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { notesMode, NotesModeSetting } from "../../settings/NotesModeSetting";
import { anyNumber, oneOf, readStored, withoutAbsent } from "../../settings/readStored";

const rootOctaveCodes = { low: "l", high: "h", alternating: "a" } as const;
const octaveCodes = { low: "l", middle: "m", high: "h", random: "r" } as const;

export type RootOctaves = keyof typeof rootOctaveCodes;
export type AlternatingOctaves = keyof typeof octaveCodes;

/**
 * The letters accepted here must be those of the code tables above, since the constructor looks
 * each one up there.
 */
const stored = {
  m: notesMode,
  ro: oneOf("l", "h", "a"),
  ao: oneOf("l", "m", "h", "r"),
  l: anyNumber,
};

/**
 * Reverse lookup, "h" to "high". The result is asserted to exist, so the code must be one from the
 * table.
 */
function wordFor<Word extends string>(codes: Record<Word, string>, code: string): Word {
  return (Object.keys(codes) as Word[]).find((word) => codes[word] === code)!;
}

/** Which notes the basic styles play on the beat. */
export class BassOnbeatNotesSetting extends NotesModeSetting implements InstrumentSetting {
  readonly rootOctaves: RootOctaves;
  readonly alternatingOctaves: AlternatingOctaves;

  constructor(storedForm?: unknown) {
    const { m = "a", ro = "l", ao = "m", l = 0 } = readStored(stored, storedForm);
    super(m, l);
    this.rootOctaves = wordFor(rootOctaveCodes, ro);
    this.alternatingOctaves = wordFor(octaveCodes, ao);
  }

  serialize() {
    return withoutAbsent({
      m: this.mode === "a" ? undefined : this.mode,
      ro: this.rootOctaves === "low" ? undefined : rootOctaveCodes[this.rootOctaves],
      ao: this.alternatingOctaves === "middle" ? undefined : octaveCodes[this.alternatingOctaves],
      l: this.leadingNoteFrequency || undefined,
    });
  }

  /**
   * Passing the other form through the constructor makes a spelled-out default equal to an absent
   * one: { ao: "m" } matches {}. The comparison of strings works because serialize writes its keys
   * in a fixed order.
   */
  closeTo(storedForm: unknown): boolean {
    const other = new BassOnbeatNotesSetting(storedForm);
    return JSON.stringify(other.serialize()) === JSON.stringify(this.serialize());
  }

  withRootOctaves = (octaves: RootOctaves) => this.with({ ro: rootOctaveCodes[octaves] });
  withAlternatingOctaves = (octaves: AlternatingOctaves) => this.with({ ao: octaveCodes[octaves] });

  /**
   * The change is spread last so that it overrides the current value; whatever serialize left out
   * gets its default again in the constructor.
   */
  protected override with(change: object): this {
    return new BassOnbeatNotesSetting({ ...this.serialize(), ...change }) as this;
  }
}
