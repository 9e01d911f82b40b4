/*
 * Finds a browser for the scripts that need one and installs it if the search fails. The same
 * search runs again after the installation, and its result alone decides between success and
 * ending the process.
 */
import { spawnSync } from "node:child_process";
import { accessSync, constants } from "node:fs";
import path from "node:path";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];

/** The system's Chromium: the setting CHROMIUM, else the first on PATH, else playwright-core's own. */
export async function findChromium() {
  if (process.env.CHROMIUM) return process.env.CHROMIUM;
  for (const folder of (process.env.PATH ?? "").split(path.delimiter))
    for (const name of names) if (isExecutable(path.join(folder, name))) return path.join(folder, name);
  // Loaded only when the search has come this far, so a browser found earlier needs no
  // playwright-core.
  const { chromium } = await import("playwright-core");
  const own = chromium.executablePath();
  return own && isExecutable(own) ? own : null;
}

/** Finds Chromium or installs it; where that can't be done, says in one line what to do. */
export async function ensureChromium() {
  const found = await findChromium();
  if (found) return found;
  console.log("Installing Chromium for the browser tests …");
  // Windows has no getuid, so the optional call leads to the other branch there, as it does for
  // users other than root.
  if (process.getuid?.() === 0 && run("apt-get", "--version", "-qq"))
    void (run("apt-get", "update", "-qq") && run("apt-get", "install", "-y", "-qq", "chromium"));
  else run(process.execPath, "node_modules/playwright-core/cli.js", "install", "chromium");
  const installed = await findChromium();
  if (installed) return installed;
  console.error("The browser tests need Chromium: install it, or name its file in the setting CHROMIUM.");
  process.exit(1);
}

function run(command, ...args) {
  // A command that can't be started has the status null, so a missing apt-get gives false instead
  // of an exception.
  return spawnSync(command, args, { stdio: ["ignore", "ignore", "inherit"] }).status === 0;
}

function isExecutable(file) {
  try {
    accessSync(file, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
