/*
 * Decides from which open chord shape, and with the capo at which fret, the guitar plays a key,
 * and where the notes of that key lie on the neck. positionsInKey lists what is possible, the
 * chosen sets of shapes narrow it down, and positionToUseForKey takes the lowest capo that is
 * left. intervalStringFretInKey starts from that position and walks the neck with shiftStringFret.
 * The setting is immutable, and changes pass through the stored form.
 */
import { Chord } from "../../../../music/Chord";
import type { InstrumentSetting } from "../../settings/InstrumentSetting";
import { flag, oneOf, readStored, withoutAbsent } from "../../settings/readStored";
import { shiftStringFret } from "../guitarStrings";
import type { NeckPosition } from "../guitarStrings";

export type RootShape = "G" | "A" | "C" | "D" | "E" | "Em" | "Am" | "Dm";
export type MajorRootShapes = keyof typeof majorSets;
export type MinorRootShapes = keyof typeof minorSets;

export interface KeyPosition {
  shape: RootShape;
  capo: number;
}

/** The order decides which set is offered for a shape. */
const majorSets = {
  gcde: ["G", "C", "D", "E"],
  gacde: ["G", "A", "C", "D", "E"],
  gcd: ["G", "C", "D"],
  gd: ["G", "D"],
  gc: ["G", "C"],
  ea: ["E", "A"],
} as const satisfies Record<string, readonly RootShape[]>;

const minorSets = {
  ead: ["Em", "Am", "Dm"],
  ad: ["Am", "Dm"],
} as const satisfies Record<string, readonly RootShape[]>;

/**
 * These limits decide which keys a set can reach. G up to capo 6 covers seven keys and D up to 4
 * the other five, so "gd" just fills all twelve, as "ea" does. Lowering one of them would leave
 * keys for which positionToUseForKey throws.
 */
const highestCapos: Record<RootShape, number> = { G: 6, A: 6, C: 6, D: 4, E: 4, Em: 6, Am: 4, Dm: 4 };

/**
 * Where the root of each shape lies without a capo; the capo's fret is added later.
 */
const roots: Record<RootShape, NeckPosition> = {
  G: { string: 6, fret: 3 },
  A: { string: 5, fret: 0 },
  C: { string: 5, fret: 3 },
  D: { string: 4, fret: 0 },
  E: { string: 6, fret: 0 },
  Am: { string: 5, fret: 0 },
  Dm: { string: 4, fret: 0 },
  Em: { string: 6, fret: 0 },
};
/**
 * The fret of the open low string when tuned down a whole tone, the same -2 that guitarStrings
 * writes as "D".
 */
const droppedRoot: NeckPosition = { string: 6, fret: -2 };

/**
 * Repeats the names of the sets above, so a new set has to be entered in both places.
 */
const stored = {
  mj: oneOf("gcde", "gacde", "gcd", "gd", "gc", "ea"),
  mi: oneOf("ead", "ad"),
  gv: oneOf("G5", "G"),
  dv: oneOf("D", "D2", "D5"),
  dd: flag,
  b7: flag,
  cadd9: flag,
};

/** From which open shapes, under which capo, the guitar plays a key, and how it voices them. */
export class GuitarOpenVoicingsSetting implements InstrumentSetting {
  readonly majorRootShapes: MajorRootShapes;
  readonly minorRootShapes: MinorRootShapes;
  readonly voicingForG: "G5" | "G";
  readonly voicingForD: "D" | "D2" | "D5";
  readonly dropD: boolean;
  readonly useB7: boolean;
  readonly useCadd9: boolean;

  constructor(storedForm?: unknown) {
    const fields = readStored(stored, storedForm);
    this.majorRootShapes = fields.mj ?? "gcde";
    this.minorRootShapes = fields.mi ?? "ead";
    this.voicingForG = fields.gv ?? "G5";
    this.voicingForD = fields.dv ?? "D";
    this.dropD = fields.dd ?? false;
    // The one flag that is on by default, which is why serialize writes it only when it is false.
    this.useB7 = fields.b7 ?? true;
    this.useCadd9 = fields.cadd9 ?? false;
  }

  get majorChordShapesChosen(): readonly RootShape[] {
    return majorSets[this.majorRootShapes];
  }

  get minorChordShapesChosen(): readonly RootShape[] {
    return minorSets[this.minorRootShapes];
  }

  serialize() {
    // The major set is always written; the rest only where it differs from the constructor's
    // defaults.
    return withoutAbsent({
      mj: this.majorRootShapes,
      mi: this.minorRootShapes === "ead" ? undefined : this.minorRootShapes,
      gv: this.voicingForG === "G5" ? undefined : this.voicingForG,
      dv: this.voicingForD === "D" ? undefined : this.voicingForD,
      dd: this.dropD || undefined,
      b7: this.useB7 ? undefined : false,
      cadd9: this.useCadd9 || undefined,
    });
  }

  closeTo(storedForm: unknown): boolean {
    const other = new GuitarOpenVoicingsSetting(storedForm);
    // Compares the serialized forms, so a default that is written out equals one that is absent.
    return JSON.stringify(other.serialize()) === JSON.stringify(this.serialize());
  }

  withMajorRootShapes = (mj: MajorRootShapes) => this.with({ mj });
  withVoicingForG = (gv: "G5" | "G") => this.with({ gv });
  withVoicingForD = (dv: "D" | "D2" | "D5") => this.with({ dv });
  withDropDSetTo = (dd: boolean) => this.with({ dd });
  withB7SetTo = (b7: boolean) => this.with({ b7 });
  withCadd9SetTo = (cadd9: boolean) => this.with({ cadd9 });

  /** Plays the key from the given shape, changing the set of shapes as little as possible. */
  withMajorRootShapeInKey(key: string, shape: RootShape): GuitarOpenVoicingsSetting {
    const sets = this.positionSetsWithRootShapeInKey(key, shape);
    // Keeps the current set if it already gives the shape, otherwise takes the first that does. In
    // the key of A, shape A turns "gcde" into "gacde", while shape G leaves "gcde" as it is.
    return sets.includes(this.majorRootShapes) ? this : this.with({ mj: sets[0] });
  }

  /** The sets of shapes under which the key would be played from the given one. */
  positionSetsWithRootShapeInKey(key: string, shape: RootShape): string[] {
    const positions = GuitarOpenVoicingsSetting.positionsInKey(key).map((position) => position.shape);
    // Shapes with a lower capo would win over the wanted one, so a set may not contain any of
    // them. A shape the key can't be played from has index -1, and then nothing is ruled out.
    const preferred = positions.slice(0, Math.max(positions.indexOf(shape), 0));
    const sets: Record<string, readonly RootShape[]> = new Chord(key).minor ? minorSets : majorSets;
    return Object.keys(sets).filter(
      (name) => sets[name]!.includes(shape) && !preferred.some((other) => sets[name]!.includes(other)),
    );
  }

  positionToUseForKey(key: string): KeyPosition {
    const positions = GuitarOpenVoicingsSetting.positionsInKey(key);
    const minor = new Chord(key).minor;
    const chosen = minor ? this.minorChordShapesChosen : this.majorChordShapesChosen;
    // Two minor keys can't be played from A and D minor alone.
    const fallback = minor ? minorSets.ead : [];
    // Positions come lowest capo first, so the first match is the lowest. With "gcde" the key of A
    // has A at 0 and G at 2, and G is taken. With "ad" G minor finds nothing and falls back on Em
    // at capo 3.
    const position =
      positions.find(({ shape }) => chosen.includes(shape)) ??
      positions.find(({ shape }) => (fallback as readonly RootShape[]).includes(shape));
    if (!position) throw new Error("No position found for " + key);
    return position;
  }

  /** Where the note lies that is so many semitones from the key's root. */
  intervalStringFretInKey(key: string, interval: number): NeckPosition & { capo: number } {
    const { shape, capo } = this.positionToUseForKey(key);
    // The lowered string serves as root only for the D shapes, D minor included; other shapes keep
    // their usual root.
    const dropD = this.dropD && shape.startsWith("D");
    const root = dropD ? droppedRoot : roots[shape];
    const start = { string: root.string, fret: root.fret + capo };
    // Five semitones up in D without a capo end on string 3, fret 0, or with the dropped string on
    // string 6, fret 3, the same note lower down.
    return { ...shiftStringFret(start, interval, { capo, dropD }), capo };
  }

  /** The open shapes that a key can be played from, lowest capo first. */
  static positionsInKey(key: string): KeyPosition[] {
    const chord = new Chord(key);
    const shapes: readonly RootShape[] = chord.minor ? minorSets.ead : majorSets.gacde;
    // The capo makes up the semitones from the shape up to the key, and adding 12 keeps the
    // remainder from going negative. For A the shapes A, G, E, D and C need 0, 2, 5, 7 and 9, of
    // which only the first two are within their limits.
    return shapes
      .map((shape) => ({ shape, capo: (chord.chroma - new Chord(shape).chroma + 12) % 12 }))
      .filter(({ shape, capo }) => capo <= highestCapos[shape])
      .sort((a, b) => a.capo - b.capo);
  }

  private with(change: object): GuitarOpenVoicingsSetting {
    return new GuitarOpenVoicingsSetting({ ...this.serialize(), ...change });
  }
}
