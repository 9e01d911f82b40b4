/** Decodes a copy, because decoding empties its input. */
export function decodeAudio(context: BaseAudioContext, bytes: ArrayBuffer): Promise<AudioBuffer> {
  // Older Safari knows only the callbacks.
  return new Promise((resolve, reject) => {
    const promise = context.decodeAudioData(bytes.slice(0), resolve, reject) as
      Promise<AudioBuffer> | undefined;
    promise?.then(resolve, reject);
  });
}
