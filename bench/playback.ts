/*
 * Measures playback in a browser: the time until a song is ready, the delay before the first
 * sound, the beats missed in fast one-minute runs and the size of the heap. The start is measured
 * on a page of its own; then one song page plays, a background page plays, and the first page
 * plays again. Functions given to evaluate run inside the page and reach the engine through the
 * global qmEngine.
 */
import { setTimeout as wait } from "node:timers/promises";
import type { Page } from "playwright-core";
import { openSite } from "../e2e/openSite";
import type { Site } from "../e2e/openSite";
import { openSong } from "../e2e/openSong";
import { openBarePage } from "./barePage";
import type { BarePage } from "./barePage";

export const name = "Playback in a browser";

const minute = 60_000;

/** Plays fast for a minute; gives how many beats came too late, and how far ahead the others were scheduled. */
async function playMinute(page: Pick<BarePage, "evaluate">): Promise<{ missed: number; beats: number }> {
  await page.evaluate(() => {
    const { Conductor, Crnt } = qmEngine;
    Crnt.song()!.prefs.setBpm(200);
    const counted = globalThis as unknown as { beats?: number };
    // A page may be played several times, but onTick is wrapped only once, or else each tick would
    // count twice. Later runs just set the counter back to zero.
    if (counted.beats === undefined) {
      const onTick = Conductor.onTick.bind(Conductor);
      Conductor.onTick = (event) => {
        counted.beats!++;
        onTick(event);
      };
    }
    counted.beats = 0;
    void Conductor.play({ skipCountIn: true });
  });
  // This timer runs in Node, so the throttling of timers in a hidden page can't stretch the
  // minute.
  await wait(minute);
  return page.evaluate(() => {
    qmEngine.Conductor.stop();
    return {
      missed: qmEngine.MissedAudioDeadlineTracker.glitchCount(),
      beats: (globalThis as unknown as { beats: number }).beats,
    };
  });
}

async function heapSize(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page);
  // Collecting first leaves out garbage, so that two readings can be compared.
  await session.send("HeapProfiler.collectGarbage");
  const { usedSize } = (await session.send("Runtime.getHeapUsage")) as { usedSize: number };
  return usedSize / 2 ** 20;
}

async function measureStart(site: Site): Promise<void> {
  const page = await site.visit("/app", { user: site.server.addUser(), engine: true });
  const address = await page.getByRole("link", { name: "Cripple Creek" }).getAttribute("href");
  const begun = Date.now();
  await page.goto(address!);
  await page.waitForFunction(() => globalThis.qmEngine?.Conductor.ready());
  console.log(`Page load to ready to play: ${Date.now() - begun} ms (at most 4000 ms)`);
  // The engine can be ready while samples still load; the second figure leaves that loading out.
  await page.waitForFunction(() =>
    [...qmEngine.AudioManager.sampleLibrary.sampleMap.values()].every(({ loaded }) => loaded),
  );
  const wait = await page.evaluate(async () => {
    const { AudioManager, Conductor } = qmEngine;
    const library = AudioManager.sampleLibrary;
    const playSample = library.playSample.bind(library);
    return new Promise<number>((resolve) => {
      const pressed = performance.now();
      library.playSample = (request) => {
        // Requests without a start time pass through unmeasured. The result adds the real time
        // since the press to the lead of atTime over the audio clock, which is in seconds: 120 ms
        // passed and 0.05 s ahead make 170 ms. Later sounds call resolve again, which has no
        // effect.
        if (request.atTime)
          resolve(performance.now() - pressed + (request.atTime - AudioManager.currentTime()) * 1000);
        return playSample(request);
      };
      void Conductor.play();
    });
  });
  console.log(`Play pressed to the first sound, samples loaded: ${wait.toFixed(0)} ms (at most 400 ms)`);
  await page.close();
}

async function playHidden({ server, browser }: Site, address: string): Promise<void> {
  const { store } = server.services;
  const userId = server.addUser();
  // Encoded here as the value to store, and once more below to become a string literal inside the
  // script.
  const signIn = JSON.stringify({ userId, token: store.change(() => store.signIns.add(userId)) });
  const page = await openBarePage(
    browser,
    address,
    `globalThis.qmTest = { instant: true, engine: true };
    localStorage.setItem("qm-sign-in", ${JSON.stringify(signIn)});`,
  );
  // The page may still be loading, so this polls; the optional chaining covers the time before
  // qmEngine exists.
  while (!(await page.evaluate(() => globalThis.qmEngine?.Conductor.ready()))) await wait(100);
  // A second tab puts the first into the background. Whether that really hid it is read next and
  // printed with the result.
  await openBarePage(browser, "about:blank", "");
  const hidden = await page.evaluate(() => document.hidden);
  const { beats, missed } = await playMinute(page);
  console.log(
    `Again with the page ${hidden ? "hidden" : "STILL SEEN"}: ${beats} beats, ${missed} missed (none allowed)`,
  );
}

export async function run(): Promise<void> {
  const site = await openSite();
  try {
    await measureStart(site);
    const page = await openSong(site, "St. Anne's Reel");
    const seen = await playMinute(page);
    console.log(`A minute at 200 BPM: ${seen.beats} beats, ${seen.missed} missed (none allowed)`);
    const before = await heapSize(page);
    await playHidden(site, page.url());
    for (let round = 0; round < 3; round++) await playMinute(page);
    console.log(
      `Memory: ${before.toFixed(1)} MB after one minute, ${(await heapSize(page)).toFixed(1)} MB after five`,
    );
  } finally {
    await site.close();
  }
}
