export interface OutsidePage {
  /** The address after all redirects. */
  url: string;
  status: number;
  type: string;
  text: string;
}

/** Fails with `RefusedAddress` when the address may not be read, otherwise when it cannot be. */
export type GuardedFetch = (url: string) => Promise<OutsidePage>;

/** The address, or one it redirects to, is none that this server reads. */
export class RefusedAddress extends Error {}
