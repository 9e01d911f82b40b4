/*
 * Runs the project's checks in order and stops at the first that fails, passing on its exit
 * status. Each step is a function, so nothing starts before its turn.
 */
import { ensureInstalled, root, run, runScript } from "./ready.mjs";
import { ensureChromium } from "./chromium.mjs";
import path from "node:path";

ensureInstalled();
// Set before the steps run, because their processes inherit this environment.
process.env.CHROMIUM = await ensureChromium();

const bin = (name) => path.join(root, "node_modules", ".bin", name);
const steps = [
  ["Types", () => run(bin("tsc"), ["--noEmit"])],
  ["Lint", () => run(bin("eslint"), ["."])],
  ["Format", () => run(bin("prettier"), ["--check", "--log-level=warn", "."])],
  ["Sounds", () => runScript("sounds/build.ts")],
  ["Unit and server tests", () => run(bin("vitest"), ["run"])],
  ["Client", () => runScript("tools/buildClient.ts")],
  ["Journeys in a browser", () => run(bin("vitest"), ["run", "--config", "e2e/vitest.config.ts"])],
];

for (const [name, step] of steps) {
  const start = Date.now();
  console.log(`\n— ${name}`);
  // Blocks until the step's process has ended, so the steps never overlap.
  const status = step();
  if (status !== 0) {
    console.error(`\n${name}: failed`);
    process.exit(status);
  }
  console.log(`  ${((Date.now() - start) / 1000).toFixed(1)} s`);
}
