import { Bass } from "./instruments/bass/Bass";
import { Feet } from "./instruments/feet/Feet";
import { Guitar } from "./instruments/guitar/Guitar";
import type { Instrument, InstrumentId } from "./instruments/Instrument";
import { Mandolin } from "./instruments/mandolin/Mandolin";

let instruments: Record<InstrumentId, Instrument> | undefined;

/** Instruments that belong to no song: they carry the volume, pan and mute of all songs. Built on first use. */
export function staticInstruments(): Record<InstrumentId, Instrument> {
  return (instruments ??= {
    guitar: new Guitar(),
    bass: new Bass(),
    mandolin: new Mandolin(),
    feet: new Feet(),
  });
}
