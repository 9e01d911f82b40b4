/** A gain of 1 that always has two channels. */
export function stereoGain(context: BaseAudioContext): GainNode {
  const node = context.createGain();
  node.channelCount = 2;
  node.channelCountMode = "explicit";
  return node;
}
