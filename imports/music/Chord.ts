/*
 * Reads chord symbols and answers questions about them: pitch, degree in a key, spoken text and
 * HTML. Only the written parts and the key are stored; getters derive the rest at each call.
 * Changes build a new chord, often by writing it out as text and parsing that again, so `toString`
 * and the pattern must agree. Whatever concerns degrees or shifting needs a key first and throws
 * without one.
 */
import { letterHtml, numberHtml, romanHtml } from "./chordHtml";
import { chordAriaLabels } from "./chordTypeDefinitions";
import { chromaticScales } from "./chromaticScales";
import { chromaForNote, chromaticLetterCodes, majorIntervals } from "./notes";

export type Accidental = "#" | "b";

export interface ChordFields {
  letter: string;
  accidental?: Accidental;
  /** A code of `chordTypeDefinitions`, or any other text. */
  type: string;
  bassLetter?: string;
  bassAccidental?: Accidental;
  /** The key in which the chord is spelled and numbered. */
  key?: string;
}

/** A degree of the major scale; a note between two degrees has an accidental. */
export interface ScaleDegree {
  number: number;
  accidental?: Accidental;
  /**
   * `sharp` and `flat` repeat the accidental as flags for the renderers; a plain degree has none
   * of the three.
   */
  sharp?: true;
  flat?: true;
}

/**
 * The type is matched lazily, so that a bass note at the end is split off instead of swallowed:
 * "Bbm7/Ab" gives B, b, m7, A, b. A "-" right after the root is read as a flat.
 */
const pattern = /^([A-G])([#b-])?(.*?)\/?([A-G])?([#b])?$/;
const alteredFifths = new Set(["o", "0", "+", "7#5", "7#11"]);

/** A chord symbol. Every operation gives a new one. */
export class Chord implements ChordFields {
  readonly letter: string;
  readonly accidental?: Accidental;
  readonly type: string;
  readonly bassLetter?: string;
  readonly bassAccidental?: Accidental;
  readonly key?: string;

  constructor(source: string | ChordFields | undefined, key?: string) {
    // An empty text ends here too, before it is parsed.
    if (!source) throw new Error("Tried to instantiate null chord");
    // Text goes through the pattern; fields, or another chord, are taken over as they are.
    const fields = typeof source === "string" ? parse(source) : source;
    this.letter = fields.letter;
    this.accidental = fields.accidental;
    this.type = fields.type;
    this.bassLetter = fields.bassLetter;
    this.bassAccidental = fields.bassAccidental;
    // The argument wins over the key in the fields. Text carries no key, so there it can come only
    // from the argument.
    this.key = key ?? fields.key;
  }

  get rootNote(): string {
    return this.letter + (this.accidental ?? "");
  }

  get sharp(): boolean {
    return this.accidental === "#";
  }

  get flat(): boolean {
    return this.accidental === "b";
  }

  /** Pitch class of the root, in semitones from C. */
  get chroma(): number {
    return chromaForNote(this.rootNote);
  }

  get keyNote(): string | undefined {
    // Drops the mode: "Am" gives "A". Undefined when the key doesn't start with a note.
    return this.key && rootOfKey(this.key);
  }

  get relativeChroma(): number {
    return this.chromaInKey(this.chroma);
  }

  get bassNote(): string | undefined {
    return this.bassLetter && this.bassLetter + (this.bassAccidental ?? "");
  }

  get bassSharp(): boolean {
    return this.bassAccidental === "#";
  }

  get bassFlat(): boolean {
    return this.bassAccidental === "b";
  }

  get bassChroma(): number | undefined {
    return this.bassNote === undefined ? undefined : chromaForNote(this.bassNote);
  }

  get bassRelativeChroma(): number | undefined {
    // Without a bass this is undefined even when no key is set; with one, a missing key throws.
    return this.bassChroma === undefined ? undefined : this.chromaInKey(this.bassChroma);
  }

  get minor(): boolean {
    // An "m" anywhere in the type counts, as in "m7" or "m^9"; the diminished codes "o" and "0"
    // have none.
    return this.type.includes("m");
  }

  get alteredFifth(): boolean {
    return alteredFifths.has(this.type);
  }

  /** Moves root and bass, spelled as the key spells them. */
  shift(semitones: number, key = this.key): Chord {
    return this.shifted(semitones, key, "chord", { root: true, bass: true });
  }

  shiftRoot(semitones: number, key = this.key): Chord {
    return this.shifted(semitones, key, "chord root", { root: true });
  }

  shiftBassNote(semitones: number, key = this.key): Chord {
    return this.shifted(semitones, key, "chord bass", { bass: true });
  }

  /**
   * Moves by the distance between the two key roots and spells the result in the new key. Am7 from
   * C to Eb moves by 3 - 0 = 3 semitones and becomes Cm7. The distance may be negative; `residue`
   * takes care of that.
   */
  transpose(newKey: string): Chord {
    if (!this.keyNote) throw new Error(`Tried to transpose chord (${this}) without setting the key first`);
    return this.shift(chromaForNote(rootOfKey(newKey) ?? newKey) - chromaForNote(this.keyNote), newKey);
  }

  withNewRootNote(note: string): Chord {
    return new Chord(note + this.type + bassText(this.bassNote), this.key);
  }

  withNewType(type = ""): Chord {
    return new Chord(this.rootNote + type + bassText(this.bassNote), this.key);
  }

  /**
   * Without a note the bass is removed.
   */
  withNewBassNote(note?: string): Chord {
    return new Chord(this.rootNote + this.type + bassText(note), this.key);
  }

  /**
   * Without an argument the chord keeps the key it has; `withoutKey` is the way to remove it.
   */
  inKey(key?: string): Chord {
    return new Chord(this, key);
  }

  withoutKey(): Chord {
    // The key has to be cleared in the fields, because an undefined second argument would fall
    // back on them.
    return new Chord({ ...this.fields(), key: undefined });
  }

  /**
   * Takes "sharp", "flat", "bassSharp" or "bassFlat"; another name gives an unchanged copy.
   * Switching off clears the accidental, whichever it was.
   */
  withNewAccidental(which: string, on: boolean): Chord {
    const accidental = /sharp/i.test(which) ? "#" : "b";
    const fields = this.fields();
    if (which === "sharp" || which === "flat") fields.accidental = on ? accidental : undefined;
    if (which === "bassSharp" || which === "bassFlat") fields.bassAccidental = on ? accidental : undefined;
    return new Chord(fields);
  }

  /** The degree of the root in the chord's key. */
  getInterval(): ScaleDegree {
    return this.degree(this.relativeChroma);
  }

  getBassInterval(): ScaleDegree | undefined {
    // Tested against undefined, since 0 is a real answer: the bass is then the key's root.
    const relative = this.bassRelativeChroma;
    return relative === undefined ? undefined : this.degree(relative);
  }

  toHtml(system: string = "letters"): string {
    if (system === "numbers") return this.toNumberHtml();
    // Any system other than the two named falls back on letters.
    return system === "roman" ? this.toRomanHtml() : letterHtml(this);
  }

  toNumberHtml(): string {
    this.requireKeyForNumber();
    return numberHtml(this);
  }

  toRomanHtml(): string {
    this.requireKeyForNumber();
    return romanHtml(this);
  }

  /** The root, however it is spelled. */
  letterCode(): string {
    return chromaticLetterCodes[this.chroma]!.toLowerCase();
  }

  toAria(): string {
    // A lone "a" would be read as the article.
    const letter = this.letter === "A" ? "a," : this.letter.toLowerCase();
    const accidental = this.sharp ? "sharp" : this.flat ? "flat" : "";
    // A type without a label is read as it is written.
    return `${letter} ${accidental} ${chordAriaLabels.get(this.type) ?? this.type}`;
  }

  toString(): string {
    return this.rootNote + this.type + bassText(this.bassNote);
  }

  /**
   * The chord as a key name: "Am7/G" gives "Am".
   */
  toKeyString(): string {
    return this.rootNote + (this.minor ? "m" : "");
  }

  /** By what is written; the key makes no difference. */
  equals(other: Chord | string | null | undefined): boolean {
    // C# and Db are different here though they sound the same; `letterCode` is the one to compare
    // by sound.
    return !!other && other.toString() === this.toString();
  }

  private fields(): ChordFields {
    // Spreading copies the stored members but not the getters, which live on the prototype. The
    // copy can be changed without touching this chord.
    return { ...this };
  }

  private shifted(
    semitones: number,
    key: string | undefined,
    what: string,
    moves: { root?: boolean; bass?: boolean },
  ): Chord {
    if (!key) throw new Error(`Tried to shift ${what} (${this}) without setting key`);
    const keyRoot = rootOfKey(key);
    if (!keyRoot) throw new Error(`Key (${key}) not valid for chord ${this}`);
    // Nothing moves, so the written spelling stays, even where the key would spell the note
    // otherwise.
    if (semitones === 0) return this.inKey(key);
    const scale = chromaticScales.get(keyRoot)!;
    // The scale is indexed by semitones above the key's root. For A moved by 3 in Eb: 9 + 3 - 3 =
    // 9, which is C.
    const moved = (note: string) => scale[residue(chromaForNote(note) + semitones - chromaForNote(keyRoot))]!;
    const root = moves.root ? moved(this.rootNote) : this.rootNote;
    const bass = moves.bass && this.bassNote ? moved(this.bassNote) : this.bassNote;
    return new Chord(root + this.type + bassText(bass), key);
  }

  private chromaInKey(chroma: number): number {
    if (!this.keyNote) throw new Error(`Tried to get relative chroma of chord (${this}) without key`);
    return residue(chroma - chromaForNote(this.keyNote));
  }

  /** Between two degrees the chord's own accidental decides, then how the key spells the note. */
  private degree(relativeChroma: number): ScaleDegree {
    const degree = majorIntervals[relativeChroma]!;
    // Notes between two degrees are stored as halves: 2.5 lies between 2 and 3 and becomes 2 with
    // a sharp or 3 with a flat.
    if (Number.isInteger(degree)) return { number: degree };
    const spelled = chromaticScales.get(this.keyNote!)![relativeChroma]!;
    return this.sharp || (!this.flat && spelled.includes("#"))
      ? { number: degree - 0.5, accidental: "#", sharp: true }
      : { number: degree + 0.5, accidental: "b", flat: true };
  }

  private requireKeyForNumber(): void {
    if (!this.key) throw new Error(`Tried to get number for chord (${this}) without setting the key first`);
  }
}

function parse(text: string): ChordFields {
  const match = pattern.exec(text);
  if (!match) throw new Error("Bad chord: " + text);
  const [, letter, accidental, type, bassLetter, bassAccidental] = match;
  // Turns "-" into "b", so the rest of the class knows just one sign for flat.
  return {
    letter: letter!,
    accidental: accidental === "-" ? "b" : (accidental as Accidental | undefined),
    type: type!,
    bassLetter,
    bassAccidental: bassAccidental as Accidental | undefined,
  };
}

function rootOfKey(key: string): string | undefined {
  return /^[A-G][#b]?/.exec(key)?.[0];
}

function bassText(note: string | undefined): string {
  return note ? "/" + note : "";
}

function residue(semitones: number): number {
  // The remainder keeps the sign of a negative number: -3 % 12 is -3, and adding 12 before the
  // second remainder gives 9.
  return ((semitones % 12) + 12) % 12;
}
