import { createMp3Encoder } from "wasm-media-encoders";
import { sampleRate } from "./dsp";

const framesPerPacket = 1152;
/** What the encoder puts before the sound. */
const encoderDelay = 576;
/** What every decoder adds, and takes away again when it is told of the encoder's. */
const decoderDelay = 529;

let encoder: ReturnType<typeof createMp3Encoder> | undefined;

/** One channel as an MP3 file that decodes to exactly the samples given: no shift, no added end. */
export async function encodeMP3(sound: Float32Array): Promise<Uint8Array> {
  const mp3 = await (encoder ??= createMp3Encoder());
  mp3.configure({ channels: 1, sampleRate, vbrQuality: 4 });
  // The encoder hands out its own memory, which the next call overwrites.
  const parts = [mp3.encode([sound]).slice(), mp3.finalize().slice()];
  const stream = Buffer.concat(parts);
  const packets = countPackets(stream);
  const padding = packets * framesPerPacket - encoderDelay - sound.length;
  if (padding < decoderDelay) throw new Error("The encoder has left out the end of the sound");
  return Buffer.concat([infoPacket(packets, stream.length, padding), stream]);
}

const bitrates = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];

function packetLength(stream: Buffer, at: number): number {
  if (stream[at] !== 0xff || (stream[at + 1]! & 0xfe) !== 0xfa) throw new Error("No MP3 packet at " + at);
  const bitrate = bitrates[stream[at + 2]! >> 4]!;
  const padded = (stream[at + 2]! >> 1) & 1;
  return Math.floor((144_000 * bitrate) / sampleRate) + padded;
}

function countPackets(stream: Buffer): number {
  let packets = 0;
  for (let at = 0; at < stream.length; at += packetLength(stream, at)) packets++;
  return packets;
}

/** A silent first packet that tells decoders how much to leave out at both ends. */
function infoPacket(packets: number, bytes: number, padding: number): Buffer {
  const packet = Buffer.alloc(Math.floor((144_000 * 32) / sampleRate));
  packet.set([0xff, 0xfb, 0x10, 0xc0]);
  const info = 4 + 17;
  packet.write("Xing", info, "latin1");
  packet.writeUInt32BE(3, info + 4);
  packet.writeUInt32BE(packets, info + 8);
  packet.writeUInt32BE(bytes + packet.length, info + 12);
  const lame = info + 16;
  packet.write("LAME3.100", lame, "latin1");
  packet[lame + 9] = 4;
  packet.writeUIntBE((encoderDelay << 12) | padding, lame + 21, 3);
  packet.writeUInt32BE(bytes + packet.length, lame + 28);
  packet.writeUInt16BE(crc16(packet.subarray(0, lame + 34)), lame + 34);
  return packet;
}

function crc16(bytes: Buffer): number {
  let crc = 0;
  for (const byte of bytes) {
    crc ^= byte;
    for (let bit = 0; bit < 8; bit++) crc = crc & 1 ? (crc >> 1) ^ 0xa001 : crc >> 1;
  }
  return crc;
}
