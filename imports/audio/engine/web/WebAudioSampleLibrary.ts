/*
 * Fills the sample map with one Web Audio sample per definition, each tied to the mixer's context
 * so that its buffer can be fetched later.
 */
import { AudioPackageLoader } from "../../samples/AudioPackageLoader";
import type { PreparedSample } from "../base/Sample";
import { SampleLibrary } from "../base/SampleLibrary";
import { getBufferForSample } from "./WebAudioBufferLoader";
import type { PlaybackSurroundings } from "./WebAudioPlayback";
import { WebAudioSample } from "./WebAudioSample";

export class WebAudioSampleLibrary extends SampleLibrary<WebAudioSample> {
  constructor(private readonly surroundings: PlaybackSurroundings) {
    super();
  }

  override async prepare(definitions: readonly PreparedSample[]): Promise<void> {
    const { context } = this.surroundings.mixer;
    await Promise.all(
      definitions.map(async (definition) => {
        // Waits until a package holding this id has been downloaded, so prepare stays pending
        // while one is missing and rejects if the duration is absent.
        definition.duration = await AudioPackageLoader.getDurationOfSample(definition.id);
        const sample = new WebAudioSample(definition, this.surroundings, (id) =>
          getBufferForSample(context, id),
        );
        this.sampleMap.set(definition.id, sample);
      }),
    );
  }
}
