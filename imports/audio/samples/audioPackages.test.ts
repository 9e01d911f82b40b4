/*
 * Builds packages in memory and checks how they are parsed, downloaded and waited for. The layout
 * tests write integers by hand, which lets them shuffle chunks and damage single fields; the
 * download tests use writeAudioPackage and a replaced fetch. The helpers take their factors from
 * packageTransform, as the parser does.
 */
import { afterEach, expect, test, vi } from "vitest";
import { AudioPackage } from "./AudioPackage";
import { AudioPackageLoader, fetchAudioPackageFromUrl, getAllAudioPackageURLs } from "./AudioPackageLoader";
import { chunkedLayoutMarker, packageTransform } from "./packageTransform";
import { writeAudioPackage } from "./writeAudioPackage";

const bytes = (text: string) => new TextEncoder().encode(text);
const text = (buffer: ArrayBuffer) => new TextDecoder().decode(buffer);

/** A package put together by hand: integers and texts one after the other. */
function layOut(...parts: (number | string)[]): ArrayBuffer {
  // Integers become four bytes, highest first, the order DataView reads by default.
  const written = parts.flatMap((part) =>
    typeof part === "string"
      ? [...bytes(part)]
      : [part >> 24, part >> 16, part >> 8, part].map((byte) => byte & 255),
  );
  return new Uint8Array(written).buffer;
}

/**
 * The added 1 leaves a remainder that the parser's floor must drop.
 */
const chunk = (fileId: number, index: number, data: string) => [
  fileId * packageTransform.fileIdDivisor + 1,
  packageTransform.chunkIndexOffset + (index + 1) * packageTransform.chunkIndexDivisor,
  data.length * packageTransform.chunkLengthDivisor,
  data,
];

function chunked(header: unknown[], ...chunks: (number | string)[][]): ArrayBuffer {
  const json = JSON.stringify(header);
  // The header is measured in bytes, since é takes two in UTF-8 and a character count would end it
  // early.
  return layOut(
    chunkedLayoutMarker,
    bytes(json).length * packageTransform.headerLengthDivisor,
    json,
    ...chunks.flat(),
  );
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("chunks are joined in the order of their numbers, files may lie between each other", () => {
  const header = [
    ["é1", 7, 6, 3, 2],
    ["other", 8, 2, 1, 1],
  ];
  // File 7 arrives as chunks 2, 0, 1 with a chunk of file 8 between them; its duration is 3 / 2.
  const packed = new AudioPackage(
    chunked(
      [header[0], header[1]],
      chunk(7, 2, "ef"),
      chunk(8, 0, "xy"),
      chunk(7, 0, "ab"),
      chunk(7, 1, "cd"),
    ),
    "mp3",
  );
  expect(packed.fileNames).toEqual(["é1", "other"]);
  expect(text(packed.getFileBuffer("é1"))).toBe("abcdef");
  expect(packed.getDuration("é1")).toBe(1.5);
  expect(packed.getFileBuffer("é1")).not.toBe(packed.getFileBuffer("é1"));
});

test("the older layout and broken packages", () => {
  const json = '[{"name":"a","length":2},{"name":"b","length":3}]';
  const old = new AudioPackage(layOut(json.length, json, "aabbb"), "mp3");
  expect(["a", "b"].map((name) => text(old.getFileBuffer(name)))).toEqual(["aa", "bbb"]);
  expect(() => old.getDuration("a")).toThrow("Audio file not found: a");
  expect(() => old.getFileBuffer("c")).toThrow("Audio file not found");
  expect(() => new AudioPackage(chunked([["a", 1, 1, 1, 1]], chunk(2, 0, "x")), "mp3")).toThrow(
    "Invalid file ID in Audio Package",
  );
  // Parsing accepts a file without chunks; reading its bytes is what fails.
  const withoutChunks = new AudioPackage(chunked([["a", 1, 1, 1, 1]]), "mp3");
  expect(() => withoutChunks.getFileBuffer("a")).toThrow("Audio file not found");
  const [id, index] = chunk(1, 0, "");
  // 12 header bytes plus a length of -12 would bring the parser back to the same chunk.
  const backwards = [id!, index!, -12 * packageTransform.chunkLengthDivisor];
  expect(() => new AudioPackage(chunked([["a", 1, 1, 1, 1]], backwards), "mp3")).toThrow(RangeError);
  const whole = chunked([["a", 1, 4, 1, 1]], chunk(1, 0, "abcd"));
  // The chunk header is whole, so parsing succeeds; the missing 2 of 4 bytes show only when the
  // range is read.
  const cutOff = new AudioPackage(whole.slice(0, -2), "mp3");
  expect(() => cutOff.getFileBuffer("a")).toThrow(RangeError);
});

test("a download is tried three times, the second time at the other place", async () => {
  vi.useFakeTimers();
  const address = getAllAudioPackageURLs()[0]!;
  expect(address).toBe("/audio/count_2022-11_mp3.audiopkg");
  const packed = writeAudioPackage([{ name: "count-1", bytes: bytes("one"), duration: [1, 2] }]);
  const missing = () => new Response("no", { status: 404, statusText: "Not Found" });
  const page = () => new Response("<!DOCTYPE html><p>Sorry, that page is not here.</p>");
  const good = () => new Response(packed);

  const answersTo = async (...answers: (() => Response)[]) => {
    const fetch = vi.fn(() => {
      const answer = answers.shift();
      // When the answers run out, fetch rejects as it does without a connection.
      return answer ? Promise.resolve(answer()) : Promise.reject(new TypeError("offline"));
    });
    vi.stubGlobal("fetch", fetch);
    // Both outcomes become plain values at once, so a rejection while the timers run is already
    // handled.
    const result = fetchAudioPackageFromUrl(address).then(
      ({ fileNames }) => fileNames,
      (error: Error) => error.message,
    );
    // Runs through the waits of 2 and 3 seconds without real time passing.
    await vi.runAllTimersAsync();
    return [await result, fetch.mock.calls.length];
  };
  // The HTML page has status 200 and fails only in the parser, which also uses up an attempt.
  expect(await answersTo(missing, page, good)).toEqual([["count-1"], 3]);
  expect(await answersTo(missing, missing, missing)).toEqual([`404 Not Found while fetching ${address}`, 3]);
  expect(await answersTo()).toEqual([`Network error while fetching ${address}`, 3]);
  // The response starts with status 200 and its body then breaks, which is reported like no
  // answer.
  const cutOff = () =>
    new Response(new ReadableStream({ pull: (body) => body.error(new TypeError("cut off")) }));
  expect(await answersTo(cutOff, cutOff, cutOff)).toEqual([`Network error while fetching ${address}`, 3]);
});

test("who asks for a sound before its package is here, waits", async () => {
  const packed = writeAudioPackage([{ name: "late", bytes: bytes("sound"), duration: [3, 4] }]);
  // Asked before a package holds the name, this stays pending until downloadPackage sets it.
  const duration = AudioPackageLoader.getDurationOfSample("late");
  vi.stubGlobal("fetch", () => Promise.resolve(new Response(packed)));
  // The format mp3 is taken from this address, not from the bytes.
  await AudioPackageLoader.downloadPackage("/audio/late_mp3.audiopkg");
  expect(await duration).toBe(0.75);
  const { buffer, format } = await AudioPackageLoader.getFileForSample("late");
  expect([text(buffer), format]).toEqual(["sound", "mp3"]);
});
