/** MPEG 1 layer 3, 32 kbit/s, 44.1 kHz, mono, without a checksum. */
const frameHeader = [0xff, 0xfb, 0x10, 0xc0];
const frameLength = 104;
const frameSeconds = 1152 / 44100;

/** An MP3 file of silence: frames that hold nothing. */
export function silentMP3(seconds: number): Uint8Array<ArrayBuffer> {
  const frames = Math.ceil(seconds / frameSeconds);
  const bytes = new Uint8Array(frames * frameLength);
  for (let frame = 0; frame < frames; frame++) bytes.set(frameHeader, frame * frameLength);
  return bytes;
}
