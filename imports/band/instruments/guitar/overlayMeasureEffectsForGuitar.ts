/*
 * Replaces the guitar's part of a measure where the chart asks for an effect: a diamond becomes
 * one down-strum, any other effect a chop of duration 0.3.
 */
import type { LinearizedMeasure } from "../../../chart/LinearizedMeasure";
import { overlayEffects } from "../overlayEffects";
import type { GuitarChord } from "./GuitarChord";
import { guitarChordStrumSpecs } from "./guitarChordStrumSpecs";
import { GuitarActions } from "./GuitarIntent";
import type { GuitarIntent } from "./GuitarIntent";

const { e, g } = guitarChordStrumSpecs;

/** Held chords are strummed once and ring, stops are choked, rests are silent. */
export function overlayMeasureEffectsForGuitar(measure: LinearizedMeasure): void {
  overlayEffects<GuitarIntent, GuitarChord>(measure, "guitar", (effect, voicing) => {
    // Compared by identity. Other voicings, or none at all, get a spread of 5 instead of 6.
    const allStrings = voicing?.strumSpec === g || voicing?.strumSpec === e;
    const options = { spread: allStrings ? 6 : 5, db: 0 };
    return effect === "diamond"
      ? GuitarActions.strumDown("strum", options)
      : GuitarActions.chop(0.3, "strum", options);
  });
}
