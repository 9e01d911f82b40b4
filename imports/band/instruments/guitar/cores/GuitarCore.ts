/*
 * Fixes the generic instrument core to the guitar's settings and intents.
 */
import type { InstrumentCore } from "../../InstrumentCore";
import type { GuitarIntent } from "../GuitarIntent";
import type { GuitarSettings } from "../guitarSettingDefinitions";

export type GuitarCore = InstrumentCore<GuitarSettings, GuitarIntent>;
