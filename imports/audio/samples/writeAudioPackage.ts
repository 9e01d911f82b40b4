/*
 * Packs files into one byte array: two integers, a JSON header, then for each file three integers
 * and its bytes. Ids count from 1 in the order given, so that order shapes the result.
 */
import { chunkedLayoutMarker, packageTransform } from "./packageTransform";

export interface PackagedFile {
  name: string;
  bytes: Uint8Array;
  /** In samples, and samples a second. */
  duration: readonly [numerator: number, denominator: number];
}

/** A package in the chunked layout, one chunk a file. The same files give the same bytes. */
export function writeAudioPackage(files: readonly PackagedFile[]): Uint8Array<ArrayBuffer> {
  const header = new TextEncoder().encode(
    JSON.stringify(
      files.map(({ name, bytes, duration }, index) => [name, index + 1, bytes.length, ...duration]),
    ),
  );
  // Counts 8 bytes for the opening integers and 12 before each file; it must match the offsets
  // written below.
  const size = 8 + header.length + files.reduce((sum, { bytes }) => sum + 12 + bytes.length, 0);
  const written = new Uint8Array(size);
  const view = new DataView(written.buffer);
  view.setInt32(0, chunkedLayoutMarker);
  view.setInt32(4, header.length * packageTransform.headerLengthDivisor);
  written.set(header, 8);
  let at = 8 + header.length;
  files.forEach(({ bytes }, index) => {
    view.setInt32(at, (index + 1) * packageTransform.fileIdDivisor);
    view.setInt32(at + 4, packageTransform.chunkIndexOffset + packageTransform.chunkIndexDivisor);
    // The product must fit a signed 32-bit integer, since setInt32 wraps silently. 3 bytes are
    // written as 57.
    view.setInt32(at + 8, bytes.length * packageTransform.chunkLengthDivisor);
    written.set(bytes, at + 12);
    at += 12 + bytes.length;
  });
  return written;
}
