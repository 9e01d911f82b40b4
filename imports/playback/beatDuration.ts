import { ReactiveValue } from "../../platform/reactive";

/** Seconds a tick lasts at the playing tempo. The conductor sets it; the band's plans are made for it. */
export const beatDuration = new ReactiveValue(0.25);
