import type { Bridges } from "..";
import { FakeNativeAudio } from "./FakeNativeAudio";
import type { FakeNativeAudioOptions } from "./FakeNativeAudio";

/** Stand-ins for the bridges that a test names, with their options. */
export function makeFakeBridges(asked: Record<string, unknown>): Bridges {
  return {
    ...(asked.phone ? { phone: { deviceReady: Promise.resolve() } } : undefined),
    ...(asked.nativeAudio
      ? { nativeAudio: new FakeNativeAudio(asked.nativeAudio as FakeNativeAudioOptions).bridge }
      : undefined),
  };
}
