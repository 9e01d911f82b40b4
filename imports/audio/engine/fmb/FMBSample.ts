/*
 * Brings a sample's audio into the plug-in when it is first needed and creates playbacks for it.
 * Loading reads the file from its audio package and hands the bytes over the bridge. The promise
 * of that transfer is shared by all samples with the same id, even across engines.
 */
import { AudioPackageLoader } from "../../samples/AudioPackageLoader";
import type { Channel } from "../base/Channel";
import type { PlayProps } from "../base/PlayProps";
import { Sample } from "../base/Sample";
import type { PreparedSample } from "../base/Sample";
import type { FMBChannel, FMBMixer } from "./FMBMixer";
import { FMBPlayback } from "./FMBPlayback";
import type { FMBPlugin } from "./FMBPlugin";

/** By sample id, for the life of the page: the plug-in keeps what it was given. */
const stores = new Map<string, Promise<void>>();

async function store(plugin: FMBPlugin, sampleId: string, packageId: string): Promise<void> {
  const duration = await AudioPackageLoader.getDurationOfSample(sampleId);
  const { buffer } = await AudioPackageLoader.getFileForSample(sampleId);
  // Not queued with the notes: the sound must have been stored before the playback that waits for
  // it asks to be played.
  await plugin.storeSample({ packageId, sampleId, audioData: new Uint8Array(buffer), duration });
}

export class FMBSample extends Sample {
  constructor(
    definition: PreparedSample,
    mixer: FMBMixer,
    private readonly plugin: FMBPlugin,
    private readonly onFailure: (error: unknown) => void,
  ) {
    super(definition, () => mixer);
  }

  protected override async _load(): Promise<void> {
    let stored = stores.get(this.id);
    // The promise is entered before the transfer is done, so two notes that need the sample at the
    // same moment wait for one transfer instead of starting two.
    if (!stored) stores.set(this.id, (stored = store(this.plugin, this.id, this.packageId)));
    await stored;
    this.loaded = true;
  }

  protected override _createPlayback(playProps: PlayProps, channel: Channel): FMBPlayback {
    return new FMBPlayback(this, channel as FMBChannel, playProps, this.plugin, this.onFailure);
  }

  /**
   * Nothing is released here, as the plug-in keeps the audio and the map above goes on saying so.
   */
  protected override _destroy(): void {}
}
