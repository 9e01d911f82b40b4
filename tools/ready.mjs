// Runs before anything is installed, so it uses nothing but Node.
import { spawnSync } from "node:child_process";
import { createHash } from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import path from "node:path";

export const root = path.resolve(import.meta.dirname, "..");

const stampFile = path.join(root, "node_modules", ".installed");

/** Installs the packages when they are missing, or the lock file or Node's binary interface has changed. */
export function ensureInstalled() {
  const lock = createHash("sha256")
    .update(readFileSync(path.join(root, "package-lock.json")))
    .digest("hex");
  const binaries = process.versions.modules;
  const installed = existsSync(stampFile) ? readFileSync(stampFile, "utf8").split(" ") : null;
  if (installed?.[0] === lock && installed[1] === binaries) return;
  console.log("Installing packages …");
  const npm = process.platform === "win32" ? "npm.cmd" : "npm";
  const run = (...args) => {
    const { status } = spawnSync(npm, args, {
      cwd: root,
      stdio: "inherit",
      shell: process.platform === "win32",
    });
    if (status !== 0) {
      console.error(`npm ${args[0]} failed; see above.`);
      process.exit(status ?? 1);
    }
  };
  const quiet = ["--no-audit", "--no-fund", "--loglevel=error"];
  run(existsSync(path.join(root, "node_modules")) ? "install" : "ci", ...quiet);
  // Compiled anew only for another Node: it takes a minute where no ready-made binary can be had.
  if (installed && installed[1] !== binaries) run("rebuild", "better-sqlite3", ...quiet);
  writeFileSync(stampFile, `${lock} ${binaries}`);
}

/** Runs a command of the project to its end; its output goes to the console. */
export function run(command, args, options = {}) {
  const { status, error } = spawnSync(command, args, { cwd: root, stdio: "inherit", ...options });
  if (error) throw error;
  return status ?? 1;
}

/** Runs a TypeScript file of the project. */
export function runScript(file, args = [], options = {}) {
  return run(process.execPath, ["--import", "tsx", path.join(root, file), ...args], options);
}

if (process.argv[1] === import.meta.filename) ensureInstalled();
