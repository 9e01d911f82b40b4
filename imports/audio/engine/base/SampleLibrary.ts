/*
 * Keeps a back end's samples by id, loads their audio in parallel and plays them by name. The
 * subclass fills the map in `prepare`; until then lookups find nothing and `playSample` returns
 * undefined.
 */
import { pageSeconds } from "../../../../platform/audio";
import type { Playback } from "./Playback";
import type { PlayRequest } from "./PlayProps";
import type { PreparedSample, Sample } from "./Sample";

/** The samples of a back end, by id. */
export abstract class SampleLibrary<S extends Sample = Sample> {
  readonly sampleMap = new Map<string, S>();

  /** One sample a definition, once its duration is known. */
  abstract prepare(definitions: readonly PreparedSample[]): Promise<void>;

  get(id: string): S | undefined {
    return this.sampleMap.get(id);
  }

  has(id: string): boolean {
    return this.sampleMap.has(id);
  }

  get sampleCount(): number {
    return this.sampleMap.size;
  }

  async loadAudioIntoSamples(list: readonly (string | S)[] = [...this.sampleMap.values()]): Promise<void> {
    const start = pageSeconds();
    // The first failure rejects the whole call, though loads already begun carry on. An unknown id
    // counts as a failure here, unlike in `playSample`.
    await Promise.all(
      list.map((item) => {
        const sample = typeof item === "string" ? this.get(item) : item;
        if (!sample)
          throw new Error(`Could not load audio into sample "${String(item)}" - sample not found.`);
        // Samples already loaded are skipped, so they don't emit "ready" again.
        return sample.loaded ? undefined : sample.load();
      }),
    );
    console.info(`Time to load audio into samples: ${((pageSeconds() - start) * 1000).toFixed()} ms`);
  }

  /** Nothing for a sound that isn't there. */
  playSample({ id, ...request }: PlayRequest & { id: string }): Playback | undefined {
    return this.get(id)?.play(request);
  }
}
