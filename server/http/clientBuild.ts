import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import type { Services } from "../Services";

const lookMs = 5000;

/** Names the client build being served, so that open pages learn of a newer one. */
export interface ClientBuild {
  id(): string;
  /** Looks for a newer build first. */
  look(): string;
  stop(): void;
}

export function clientBuild({ settings, folders }: Pick<Services, "settings" | "folders">): ClientBuild {
  // A changing name would make pages reload for ever while the client is being worked on.
  if (settings.development) return { id: () => "dev", look: () => "dev", stop() {} };
  let id = "none";
  const look = () => (id = readBuild(folders.client) ?? id);
  look();
  const timer = setInterval(look, lookMs);
  return { id: () => id, look, stop: () => clearInterval(timer) };
}

/** The build's list names every file by its content. There is none while a build is being written. */
function readBuild(folder: string): string | undefined {
  try {
    return createHash("sha256")
      .update(readFileSync(`${folder}/.vite/manifest.json`))
      .update(readFileSync(`${folder}/index.html`))
      .digest("hex")
      .slice(0, 16);
  } catch {
    return undefined;
  }
}
