/*
 * Writes a 44-byte RIFF header and then the samples as 16-bit PCM, left and right in turn. A frame
 * is two channels of two bytes, so frame 10 starts at byte 84.
 */
import type { StereoSound } from "./OfflineMixer";

const headerLength = 44;
const frameLength = 4;

/** The sound as a file, 16 bits a sample. */
export function wavFile({ left, right, sampleRate }: StereoSound): Buffer {
  const dataLength = left.length * frameLength;
  const file = Buffer.alloc(headerLength + dataLength);
  file.write("RIFF", 0, "latin1");
  // RIFF counts the bytes after this field, hence 8 fewer than the file has.
  file.writeUInt32LE(headerLength - 8 + dataLength, 4);
  file.write("WAVEfmt ", 8, "latin1");
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(2, 22);
  file.writeUInt32LE(sampleRate, 24);
  file.writeUInt32LE(sampleRate * frameLength, 28);
  file.writeUInt16LE(frameLength, 32);
  file.writeUInt16LE(16, 34);
  file.write("data", 36, "latin1");
  file.writeUInt32LE(dataLength, 40);
  left.forEach((sample, i) => {
    file.writeInt16LE(toInteger(sample), headerLength + i * frameLength);
    file.writeInt16LE(toInteger(right[i]!), headerLength + i * frameLength + 2);
  });
  return file;
}

function toInteger(sample: number): number {
  // Clamped first, since writeInt16LE throws when out of range: 1.2 becomes 32767.
  return Math.round(Math.max(-1, Math.min(1, sample)) * 32767);
}
