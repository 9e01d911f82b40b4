/**
 * Asks the browser how much storage may be used and how much is, through the standard estimate or
 * else the older callback interface, and gives both in one shape. The check for room builds on
 * that query and turns its figures into a rejection.
 */
export interface StorageSpace {
  quota: number;
  usage: number;
}

const smallestQuota = 25_000_000;
const fullestUsage = 0.95;

interface OldQuotaQuery {
  queryUsageAndQuota(resolve: (usage: number, quota: number) => void, reject: (error: unknown) => void): void;
}

/** In bytes; NaN where the platform offers no estimate. */
export async function getStorageSpace(): Promise<StorageSpace> {
  if (navigator.storage?.estimate) {
    const { quota = NaN, usage = NaN } = await navigator.storage.estimate();
    return { quota, usage };
  }
  const older = globalThis as { webkitStorageInfo?: OldQuotaQuery };
  const query = (navigator as { webkitTemporaryStorage?: OldQuotaQuery }).webkitTemporaryStorage;
  const storage = query ?? older.webkitStorageInfo;
  if (!storage) return { quota: NaN, usage: NaN };
  return new Promise((resolve, reject) =>
    storage.queryUsageAndQuota((usage, quota) => resolve({ quota, usage }), reject),
  );
}

/** Rejects when there is too little room for the offline mode. */
export async function checkForSpace(): Promise<void> {
  // NaN makes both comparisons false, so an unknown estimate passes. A quota of 100,000,000 passes
  // with 90,000,000 used and rejects with 96,000,000.
  const { quota, usage } = await getStorageSpace();
  if (quota < smallestQuota || usage > quota * fullestUsage)
    throw new Error("There is too little storage space for the offline mode");
}
