/** The band's compressor, by which samples and mix are levelled. Seconds and dB. */
export const masterCompressor = { threshold: -4, knee: 8, ratio: 6, attack: 0.05, release: 0.15 } as const;
