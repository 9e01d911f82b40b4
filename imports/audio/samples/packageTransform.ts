/** From this first integer on, a package is stored in chunks. */
export const chunkedLayoutMarker = 100_000_000;

/** How the integers of a chunked package are stored. The builder and the reader share these. */
export const packageTransform = {
  headerLengthDivisor: 37,
  fileIdDivisor: 53,
  chunkIndexOffset: 4211,
  chunkIndexDivisor: 71,
  chunkLengthDivisor: 19,
} as const;
