/*
 * Maps retired built-in preset ids to their name, meter and the id of the built-in preset that
 * replaces them.
 */
import type { TimeSignature } from "../../../types/TimeSignature";

/**
 * Name and meter serve customizations of the old preset whose records lack them.
 */
export interface LegacyPreset {
  name: string;
  timeSignature: TimeSignature;
  newPresetId: string;
}

/**
 * Ids must be unique, as a later row would replace an earlier one in the map. Each successor must
 * be a built-in preset of the same meter, which a test checks.
 */
const rows: [id: string, name: string, timeSignature: TimeSignature, newPresetId: string][] = [
  ["bg", "Bluegrass", "4/4", "bg-s"],
  ["ot", "Old-Time", "4/4", "ot-s"],
  ["ce", "Celtic Reel", "4/4", "ce-l"],
  ["qr", "Québécois Reel", "4/4", "ca-qbr"],
  ["sw", "Swing", "4/4", "sw-b"],
  ["ws", "Texas/Western Swing", "4/4", "ws-b"],
  ["gj", "Gypsy Jazz", "4/4", "gj-b"],
  ["bgw", "Bluegrass Waltz", "3/4", "bgw-s"],
  ["otw", "Old-Time Waltz", "3/4", "otw-s"],
  ["cj", "Celtic Jig", "6/8", "cj-l"],
  ["csj", "Celtic Slip Jig", "9/8", "csj-l"],
];

/** Ids that older songs and presets still name. */
export const legacyPresetsById: ReadonlyMap<string, LegacyPreset> = new Map(
  rows.map(([id, name, timeSignature, newPresetId]) => [id, { name, timeSignature, newPresetId }]),
);
