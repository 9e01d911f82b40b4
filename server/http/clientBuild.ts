import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import type { Services } from "../Services";

const lookMs = 5000;

/** Names the client build being served, so that open pages learn of a newer one. */
export function clientBuild({ settings, folders }: Pick<Services, "settings" | "folders">): {
  id(): string;
  stop(): void;
} {
  // A changing name would make pages reload for ever while the client is being worked on.
  if (settings.development) return { id: () => "dev", stop() {} };
  let id = readBuild(folders.client, "none");
  const timer = setInterval(() => (id = readBuild(folders.client, id)), lookMs);
  return { id: () => id, stop: () => clearInterval(timer) };
}

/** The build's list names every file by its content. While a build is being written, the last name stands. */
function readBuild(folder: string, otherwise: string): string {
  try {
    return createHash("sha256")
      .update(readFileSync(`${folder}/.vite/manifest.json`))
      .update(readFileSync(`${folder}/index.html`))
      .digest("hex")
      .slice(0, 16);
  } catch {
    return otherwise;
  }
}
