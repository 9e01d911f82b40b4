/**
 * One array serves both the runtime check and the type.
 */
export const timeSignatures = ["4/4", "3/4", "6/8", "9/8"] as const;

export type TimeSignature = (typeof timeSignatures)[number];
