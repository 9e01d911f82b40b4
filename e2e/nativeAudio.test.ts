/*
 * Plays a song in a page that has the bridges `phone` and `nativeAudio`, and looks at it from two
 * sides: the sound that reaches the page's output, and the names of the commands the bridge was
 * given. The meters hook into `AudioNode.prototype.connect`, so they must be there before the page
 * wires its audio. That is why the script is added once the song is open, and the page then
 * reloaded.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { openSite } from "./openSite";
import type { Site } from "./openSite";
import { openSong } from "./openSong";

let site: Site;
beforeAll(async () => void (site = await openSite()));
afterAll(() => site.close());

/** Whatever goes to the loudspeaker goes to a meter too; `loudest` reads them. */
function addMeters() {
  const meters: AnalyserNode[] = [];
  const connect = Reflect.get(AudioNode.prototype, "connect") as (...to: unknown[]) => unknown;
  Reflect.set(AudioNode.prototype, "connect", function (this: AudioNode, ...to: unknown[]) {
    if (to[0] instanceof AudioDestinationNode) {
      const meter = new AnalyserNode(this.context);
      meters.push(meter);
      // The meter taps the node beside its real target; an analyser takes in samples even when its
      // own output leads nowhere.
      connect.call(this, meter);
    }
    return connect.apply(this, to);
  });
  const loudest = () =>
    meters.reduce((most, meter) => {
      // A meter gives just its latest 2048 samples, the default `fftSize`: some 43 ms at 48 kHz.
      // One reading may fall between two notes, so the test polls.
      const samples = new Float32Array(meter.fftSize);
      meter.getFloatTimeDomainData(samples);
      return Math.max(most, ...samples.map(Math.abs));
    }, 0);
  Object.assign(globalThis, { loudest });
}

test("the phone app's own engine is told what to play, is heard, and falls silent", async () => {
  const page = await openSong(site, "Cripple Creek", {
    bridges: { phone: true, nativeAudio: { sound: true } },
  });
  await page.addInitScript(addMeters);
  await page.reload();
  await page.waitForFunction(() => globalThis.qmEngine?.Conductor.ready());
  const loudest = () => page.evaluate(() => (globalThis as unknown as { loudest(): number }).loudest());
  const told = () =>
    page.evaluate(() => {
      const { qmTest } = globalThis as unknown as {
        qmTest: { bridges: { nativeAudio: { calls: [string, unknown][] } } };
      };
      // Each command name counts once; the check below allows further commands and any order.
      return [...new Set(qmTest.bridges.nativeAudio.calls.map(([command]) => command))];
    });
  expect(await loudest()).toBe(0);
  await page.getByRole("button", { name: "Play", exact: true }).click();
  await expect.poll(loudest, { timeout: 20_000 }).toBeGreaterThan(0.02);
  expect(await told()).toEqual(
    expect.arrayContaining(["setup", "defineSamples", "storeSample", "startEngine", "sendBatchedCommands"]),
  );
  await page.getByRole("button", { name: "Stop" }).click();
  await expect.poll(loudest, { timeout: 10_000 }).toBeLessThan(0.001);
  expect(site.complaints()).toEqual([]);
});
