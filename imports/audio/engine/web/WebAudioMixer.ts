/*
 * Builds Web Audio channels and connects each to the master as it is created.
 */
import { Mixer } from "../base/Mixer";
import { WebAudioChannel } from "./WebAudioChannel";
import { WebAudioMasterChannel } from "./WebAudioMasterChannel";

export class WebAudioMixer extends Mixer {
  override readonly masterChannel: WebAudioMasterChannel;

  constructor(readonly context: BaseAudioContext) {
    super();
    // The master exists only after the base constructor is through, so no channel may be created
    // in there.
    this.masterChannel = new WebAudioMasterChannel(context);
  }

  protected override _createChannel(id: string): WebAudioChannel {
    const channel = new WebAudioChannel(this.context, id);
    this.masterChannel.connectToOutput(channel.outputNode);
    return channel;
  }
}
