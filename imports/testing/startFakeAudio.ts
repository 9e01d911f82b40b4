import { ManualTicker } from "../../platform/audio";
import { AudioManager } from "../audio/engine/AudioManager";
import type { CreateBackEnd } from "../audio/engine/BackEnd";
import { AudioSystem } from "../audio/AudioSystem";
import type { ScheduledPlay } from "../audio/mixer/ScheduledPlay";
import { FakeBackEnd } from "./FakeBackEnd";

export interface FakeAudio {
  readonly backEnd: FakeBackEnd;
  /** What was played so far, in the order of asking. */
  readonly plays: readonly ScheduledPlay[];
  /** Lets the audio clock run, with its ticks. */
  advance(seconds: number): Promise<void>;
}

export interface FakeAudioOptions {
  durationOf?(sampleId: string): number;
  /** Moves the page's timers along, such as `vi.advanceTimersByTimeAsync`. */
  passTime?(milliseconds: number): Promise<unknown>;
}

/** Puts an engine without sound behind `AudioManager`, so that whatever plays can be read off. */
export async function startFakeAudio({
  durationOf = () => 2,
  passTime = () => Promise.resolve(),
}: FakeAudioOptions = {}): Promise<FakeAudio> {
  let backEnd!: FakeBackEnd;
  let ticker: ManualTicker | undefined;
  const create: CreateBackEnd = async (channels, samples) => {
    backEnd = new FakeBackEnd(channels, durationOf);
    await backEnd.sampleLibrary.prepare(samples);
    return backEnd;
  };
  AudioManager.replaceParts({
    backEnds: { "web-audio": create, native: create },
    makeTicker: (milliseconds, onTick) => (ticker = new ManualTicker(milliseconds, onTick)),
  });
  AudioSystem.oneTimeSetup();
  await AudioManager.initialize();
  return {
    backEnd,
    plays: backEnd.plays,
    async advance(seconds) {
      const end = backEnd.time + seconds;
      while (backEnd.time < end - 1e-9) {
        const step = Math.min(end - backEnd.time, (ticker?.milliseconds ?? 200) / 1000);
        backEnd.moveTo(backEnd.time + step);
        await passTime(step * 1000);
        ticker?.tick();
      }
    },
  };
}
