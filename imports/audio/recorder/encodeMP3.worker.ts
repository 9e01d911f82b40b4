import { createMp3Encoder } from "wasm-media-encoders";

type Block = [left: Float32Array, right: Float32Array];

const blocks: Block[] = [];

/** Takes a recording block by block, and encodes it when it is over: none of it while the band plays. */
self.onmessage = async ({ data }: MessageEvent<Block | { sampleRate: number; bitrate: 256 }>) => {
  if (Array.isArray(data)) {
    blocks.push(data);
    return;
  }
  const encoder = await createMp3Encoder();
  encoder.configure({ channels: 2, ...data });
  // The encoder hands out its own memory, which the next call overwrites.
  const parts = blocks.map((block) => encoder.encode(block).slice());
  parts.push(encoder.finalize().slice());
  self.postMessage(new Blob(parts, { type: "audio/mpeg" }));
};
