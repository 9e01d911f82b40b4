/*
 * Builds the samples of a song and finds out which of them the plug-in already holds. Durations
 * are read first, since the plug-in is told them along with the ids; its answer then decides which
 * samples count as loaded and which send their audio on first use.
 */
import { AudioPackageLoader } from "../../samples/AudioPackageLoader";
import type { PreparedSample } from "../base/Sample";
import { SampleLibrary } from "../base/SampleLibrary";
import type { FMBMixer } from "./FMBMixer";
import type { FMBPlugin } from "./FMBPlugin";
import { FMBSample } from "./FMBSample";

export class FMBSampleLibrary extends SampleLibrary<FMBSample> {
  constructor(
    private readonly mixer: FMBMixer,
    private readonly plugin: FMBPlugin,
    private readonly onFailure: (error: unknown) => void,
  ) {
    super();
  }

  /** The plug-in may hold samples from earlier runs; only the others are ever stored. */
  override async prepare(definitions: readonly PreparedSample[]): Promise<void> {
    await Promise.all(
      definitions.map(async (definition) => {
        // Written into the caller's definition before the sample is built from it.
        definition.duration = await AudioPackageLoader.getDurationOfSample(definition.id);
        const sample = new FMBSample(definition, this.mixer, this.plugin, this.onFailure);
        this.sampleMap.set(definition.id, sample);
      }),
    );
    const samples = [...this.sampleMap.values()];
    const { samplesThatNeedStoring } = await this.plugin.defineSamples(
      samples.map(({ id, packageId, duration }) => ({ sampleId: id, packageId, duration })),
    );
    // Both ids go into the key, so equal sample ids in different packages stay apart here.
    const missing = new Set(
      samplesThatNeedStoring.map(({ sampleId, packageId }) => packageId + "/" + sampleId),
    );
    // If the plug-in asks for "test/new" alone, that sample is left unloaded and every other one
    // is marked ready.
    for (const sample of samples) sample.loaded = !missing.has(sample.packageId + "/" + sample.id);
  }
}
