import { ensureChromium } from "./chromium.mjs";
import { ensureInstalled, runScript } from "./ready.mjs";

ensureInstalled();
process.env.CHROMIUM = await ensureChromium();
// What plays in a browser needs the sounds and the client.
for (const script of ["sounds/build.ts", "tools/buildClient.ts"]) {
  const status = runScript(script);
  if (status !== 0) process.exit(status);
}
process.exit(runScript("bench/run.ts", process.argv.slice(2)));
