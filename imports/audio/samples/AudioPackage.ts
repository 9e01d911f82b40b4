/*
 * Reads a downloaded package into tables of names, lengths, durations and byte ranges, without
 * copying the audio. The first integer tells which of two layouts follows, and the constructor
 * fills the tables from it once. getFileBuffer later joins the ranges of one file into a new
 * buffer, so the package buffer must stay as it is.
 */
import { chunkedLayoutMarker, packageTransform } from "./packageTransform";

const chunkHeaderLength = 12;

/** name, file id, byte length, duration numerator and denominator */
type HeaderEntry = [name: string, fileId: number, length: number, numerator: number, denominator: number];

interface Chunk {
  offset: number;
  length: number;
}

/** Many encoded sounds in one download. */
export class AudioPackage {
  readonly fileNames: string[] = [];
  /**
   * Positions in each list are chunk numbers, so a list may have holes.
   */
  readonly fileChunks = new Map<string, Chunk[]>();
  readonly fileLengths = new Map<string, number>();
  readonly fileDurations = new Map<string, number>();

  constructor(
    readonly buffer: ArrayBuffer,
    readonly format: string,
  ) {
    const view = new DataView(buffer);
    // In the older layout this integer is the header's byte length, so it must stay below the
    // marker.
    if (view.getInt32(0) >= chunkedLayoutMarker) this.readChunks(view);
    else this.readBackToBack(view);
  }

  getDuration(name: string): number {
    const duration = this.fileDurations.get(name);
    if (!duration) throw new Error("Audio file not found: " + name);
    return duration;
  }

  /** A new copy on every call: decoders may consume what they are given. */
  getFileBuffer(name: string): ArrayBuffer {
    const length = this.fileLengths.get(name);
    const chunks = this.fileChunks.get(name);
    if (!length || !chunks?.length) throw new Error("Audio file not found");
    const file = new Uint8Array(length);
    let at = 0;
    for (const chunk of chunks) {
      // Iteration yields undefined for a chunk number that never came.
      if (!chunk) continue;
      // Throws a RangeError if the range passes the end of the package or the chunks outgrow the
      // length in the header.
      file.set(new Uint8Array(this.buffer, chunk.offset, chunk.length), at);
      at += chunk.length;
    }
    return file.buffer;
  }

  private readChunks(view: DataView): void {
    const transform = packageTransform;
    const headerLength = Math.floor(view.getInt32(4) / transform.headerLengthDivisor);
    const namesById = new Map<number, string>();
    for (const [name, fileId, length, numerator, denominator] of this.readHeader(
      8,
      headerLength,
    ) as HeaderEntry[]) {
      this.fileNames.push(name);
      this.fileLengths.set(name, length);
      this.fileDurations.set(name, numerator / denominator);
      this.fileChunks.set(name, []);
      namesById.set(fileId, name);
    }
    let at = 8 + headerLength;
    while (at < view.byteLength) {
      const name = namesById.get(Math.floor(view.getInt32(at) / transform.fileIdDivisor));
      if (name === undefined) throw new Error("Invalid file ID in Audio Package");
      const storedIndex = view.getInt32(at + 4);
      // Undoes offset + (index + 1) * divisor: chunk 0 is stored as offset + divisor.
      const index = Math.floor((storedIndex - transform.chunkIndexOffset) / transform.chunkIndexDivisor) - 1;
      const length = Math.floor(view.getInt32(at + 8) / transform.chunkLengthDivisor);
      // Else a damaged package could be read in circles for ever.
      if (length < 0) throw new RangeError("Invalid chunk length in Audio Package");
      // Placed by number, so chunks may come in any order and between those of other files.
      this.fileChunks.get(name)![index] = { offset: at + chunkHeaderLength, length };
      at += chunkHeaderLength + length;
    }
  }

  /** The older layout: one file after the other, without durations. */
  private readBackToBack(view: DataView): void {
    const headerLength = view.getInt32(0);
    // With a 49-byte header the data begins at 53; files of 2 and 3 bytes then lie at 53 and 55.
    let offset = 4 + headerLength;
    for (const { name, length } of this.readHeader(4, headerLength) as { name: string; length: number }[]) {
      this.fileNames.push(name);
      this.fileLengths.set(name, length);
      this.fileChunks.set(name, [{ offset, length }]);
      offset += length;
    }
  }

  private readHeader(offset: number, length: number): unknown {
    return JSON.parse(new TextDecoder().decode(new Uint8Array(this.buffer, offset, length)));
  }
}
