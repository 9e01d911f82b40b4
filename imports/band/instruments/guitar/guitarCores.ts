/*
 * Collects the guitar cores from their modules into one read-only map, so that a pattern can be
 * looked up by its id.
 */
import {
  BluegrassGuitarCore,
  BluegrassWaltzGuitarCore,
  SyncopatedBluegrassGuitarCore,
} from "./cores/bluegrassCores";
import {
  BoomChuckGuitarCore,
  BoomChuckJigGuitarCore,
  BoomChuckSlipJigGuitarCore,
  BoomChuckWaltzGuitarCore,
} from "./cores/boomChuckCores";
import { CelticJigGuitarCore, CelticReelGuitarCore, CelticSlipJigGuitarCore } from "./cores/celticCores";
import { DampenedGuitarCore, DampenedWaltzGuitarCore } from "./cores/dampenedCores";
import type { GuitarCore } from "./cores/GuitarCore";
import {
  ArpeggioGuitarCore,
  ArpeggioWaltzGuitarCore,
  HalfTimeGuitarCore,
  LatinGuitarCore,
} from "./cores/otherCores";

/**
 * Ids must be unique: with a duplicate, the later core would silently replace the earlier one.
 * Iteration follows the order of this array, so a new core's position matters to code that lists
 * the map.
 */
export const guitarCores: ReadonlyMap<string, GuitarCore> = new Map(
  [
    ArpeggioGuitarCore,
    ArpeggioWaltzGuitarCore,
    BluegrassGuitarCore,
    BluegrassWaltzGuitarCore,
    BoomChuckGuitarCore,
    BoomChuckJigGuitarCore,
    BoomChuckSlipJigGuitarCore,
    BoomChuckWaltzGuitarCore,
    CelticJigGuitarCore,
    CelticReelGuitarCore,
    CelticSlipJigGuitarCore,
    DampenedGuitarCore,
    DampenedWaltzGuitarCore,
    HalfTimeGuitarCore,
    LatinGuitarCore,
    SyncopatedBluegrassGuitarCore,
  ].map((core) => [core.id, core]),
);
