import { createHash } from "node:crypto";
import { readFileSync } from "node:fs";
import { clientFolder } from "../folders";
import type { Settings } from "../settings";

const lookMs = 5000;

/** Names the client build being served, so that open pages learn of a newer one. */
export function clientBuild({ development }: Settings): { id(): string; stop(): void } {
  // A changing name would make pages reload for ever while the client is being worked on.
  if (development) return { id: () => "dev", stop() {} };
  let id = readBuild("none");
  const timer = setInterval(() => (id = readBuild(id)), lookMs);
  return { id: () => id, stop: () => clearInterval(timer) };
}

/** The build's list names every file by its content. While a build is being written, the last name stands. */
function readBuild(otherwise: string): string {
  try {
    return createHash("sha256")
      .update(readFileSync(`${clientFolder}/.vite/manifest.json`))
      .update(readFileSync(`${clientFolder}/index.html`))
      .digest("hex")
      .slice(0, 16);
  } catch {
    return otherwise;
  }
}
