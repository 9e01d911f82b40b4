import { device } from "../../../platform/device";
import { settings } from "../../../platform/settings";
import { wait } from "../../../platform/timing";
import { LazyMap } from "../../lib/LazyMap";
import { unique } from "../../lib/lists";
import { AudioPackage } from "./AudioPackage";
import { allSampleDefinitions } from "./sampleDefinitions";

const localBase = "/audio/";
const networkFailure = "Network error";

export function getAllAudioPackageURLs(): string[] {
  const base = device().isPhoneApp ? localBase : settings.audioUrl;
  return unique(allSampleDefinitions.map(({ packageId }) => packageId)).map(
    (packageId) => `${base}${packageId}_mp3.audiopkg`,
  );
}

const packages = new LazyMap<string, AudioPackage>();

/** Keeps the packages for the life of the page; whoever asks for a sample waits until its package is here. */
export const AudioPackageLoader = {
  async downloadPackages(addresses: readonly string[]): Promise<void> {
    await Promise.all(addresses.map((address) => this.downloadPackage(address)));
  },

  async downloadPackage(address: string): Promise<void> {
    const downloaded = await fetchAudioPackageFromUrl(address);
    for (const name of downloaded.fileNames) packages.set(name, downloaded);
  },

  async getDurationOfSample(id: string): Promise<number> {
    return (await packages.getLazy(id)).getDuration(id);
  },

  async getFileForSample(id: string): Promise<{ buffer: ArrayBuffer; format: string }> {
    const holder = await packages.getLazy(id);
    return { buffer: holder.getFileBuffer(id), format: holder.format };
  },
};

/** Three attempts, the second at the other place where packages lie. */
export async function fetchAudioPackageFromUrl(address: string): Promise<AudioPackage> {
  const attempts = [
    { address, after: 0 },
    { address: otherLocation(address), after: 2000 },
    { address, after: 3000 },
  ];
  let failure = "";
  for (const attempt of attempts) {
    if (attempt.after) await wait(attempt.after);
    const response = await fetch(attempt.address, { credentials: "same-origin" }).catch(() => null);
    if (response?.ok) {
      // A connection can also end in the middle of a package.
      const body = await response.arrayBuffer().catch(() => null);
      if (!body) {
        failure = networkFailure;
        continue;
      }
      try {
        return new AudioPackage(body, formatOf(attempt.address));
      } catch {
        // Some servers answer with a page of theirs where a file is missing.
        failure = "Unreadable package";
        continue;
      }
    }
    failure = response ? `${response.status} ${response.statusText}` : networkFailure;
  }
  throw new AudioPackageError(`${failure} while fetching ${address}`, failure === networkFailure);
}

export class AudioPackageError extends Error {
  constructor(
    message: string,
    /** Nothing answered at all: the connection, not the file. */
    readonly isNetworkError: boolean,
  ) {
    super(message);
    this.name = "AudioPackageError";
  }
}

function otherLocation(address: string): string {
  return address.startsWith(localBase)
    ? settings.audioUrl + address.slice(localBase.length)
    : localBase + address.slice(settings.audioUrl.length);
}

function formatOf(address: string): string {
  return /_(opus|ogg|mp3)/.exec(address)?.[1] ?? "unknown";
}
