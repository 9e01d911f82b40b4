/*
 * Checks the playing of songs in three ways: by the cell that is marked in the chart, by the
 * clicks in a downloaded recording, and by a long run of mixed commands to the engine. The first
 * uses the buttons; the others call `qmEngine` inside the page. Functions given to `evaluate` run
 * there and see nothing of the test's variables, so values such as the tempo are passed in as
 * arguments.
 */
import { readFile } from "node:fs/promises";
import { afterAll, beforeAll, expect, test } from "vitest";
import { decodeRecording, findOnsets } from "./onsets";
import { openSite } from "./openSite";
import type { Site } from "./openSite";
import { openSong } from "./openSong";

let site: Site;
beforeAll(async () => void (site = await openSite()));
afterAll(() => site.close());

test("a song opens, plays, follows its chart and stops", async () => {
  const page = await openSong(site, "Cripple Creek");
  await page.getByRole("button", { name: "Play", exact: true }).click();
  const playing = page.locator(".ChartCell.playing");
  const seen = new Set<number>();
  await expect
    .poll(
      async () => {
        // Notes the marked cell's place among its siblings. Four different places show that the
        // mark moves on.
        seen.add(await playing.evaluate((cell) => [...cell.parentElement!.children].indexOf(cell)));
        return seen.size;
      },
      { timeout: 20_000 },
    )
    .toBeGreaterThan(3);
  await page.getByRole("button", { name: "Stop" }).click();
  await playing.waitFor({ state: "detached" });
  expect(site.complaints()).toEqual([]);
});

test("a recording holds what was played, each click where the tempo puts it", async () => {
  const page = await openSong(site, "Cripple Creek");
  const bpm = 200;
  await page.evaluate((tempo) => {
    const { Crnt, SongRecorder, UserPreferences } = qmEngine;
    // With the instruments muted and no count-in, the clicks are what remains to be found in the
    // recording.
    for (const preference of ["guitarMuted", "bassMuted", "mandolinMuted"] as const)
      UserPreferences.set(preference, true);
    for (const preference of ["clickFeaturePreview", "clickEnabled"] as const)
      UserPreferences.set(preference, true);
    UserPreferences.set("countInEnabled", false);
    Crnt.song()!.prefs.setBpm(tempo);
    // The promise is returned so that `evaluate` waits until the recorder is armed.
    return SongRecorder.load().then(() => SongRecorder.arm());
  }, bpm);
  await page.waitForTimeout(500);
  // The wait for the download begins before anything plays, so that the event can't be missed.
  const download = page.waitForEvent("download", { timeout: 30_000 });
  // `void` keeps `evaluate` from waiting for what `play` returns.
  await page.evaluate(() => void qmEngine.Conductor.play());
  await page.waitForTimeout(6000);
  await page.evaluate(() => qmEngine.Conductor.stop());
  const file = await download;
  expect(file.suggestedFilename()).toBe("QM - Cripple Creek - 200 BPM.mp3");
  const recording = await decodeRecording(await readFile(await file.path()));
  // A precision of -1 allows a difference below 5, so 251 to 261 would do.
  expect(recording.kilobits).toBeCloseTo(256, -1);
  // The last click may have been cut short.
  const onsets = findOnsets(recording).slice(0, -1);
  // At 200 BPM a beat lasts 0.3 seconds, so six seconds have room for about twenty.
  expect(onsets.length).toBeGreaterThan(8);
  const beat = 60 / bpm;
  // Each click is measured from the first, in beats, and compared with the nearest whole beat. A
  // click 0.901 seconds after the first lies at 3.0033 beats; the 0.0033 left over make 1 ms,
  // within the limit of 2.
  const off = onsets
    .map((time) => (time - onsets[0]!) / beat)
    .map((beats) => Math.abs(beats - Math.round(beats)));
  expect(Math.max(...off) * beat * 1000).toBeLessThan(2);
});

test("whatever is pressed in whatever order, one band plays, and silence follows the stop", async () => {
  const page = await openSong(site, "St. James Infirmary");
  const faults = await page.evaluate(async (seed) => {
    const { AudioManager, Conductor, Crnt } = qmEngine;
    const found: string[] = [];
    const song = Crnt.song()!;
    let state = seed;
    const random = (below: number) => {
      // The same seed gives the same run, so a fault can be repeated. From 11 the first state is
      // 530,981; with ten actions its remainder is 1, which picks `pause`. The product stays below
      // 2^53, so the arithmetic is exact.
      state = (state * 48_271) % 2_147_483_647;
      return state % below;
    };
    const cell = () => ({ song: 0, round: 0, section: random(2), rep: 0, cell: random(4), beat: 0 });
    const actions: Record<string, () => unknown> = {
      play: () => Conductor.play(),
      pause: () => Conductor.pause(),
      stop: () => Conductor.stop(),
      restart: () => Conductor.goToBeginningOfSectionOrSong(),
      jump: () => Conductor.playFrom(cell()),
      loop: () => song.loop.setToSingleCell(song.sections[1]!.cells[random(4)]),
      unloop: () => song.loop.reset(),
      // From 60 to 259.
      tempo: () => song.prefs.setBpm(60 + random(200)),
      key: () => song.prefs.setKey(["Dm", "Am", "Gm"][random(3)]!),
      footOut: () => Conductor.setFootOut(random(2) === 1),
    };
    // A beat of an older loop after one of a newer means that two are running.
    const loops: unknown[] = [];
    // The handler is bound because it is called below without its object.
    const onTick = Conductor.onTick.bind(Conductor);
    Conductor.onTick = (event) => {
      // One loop passes the same event object at each beat, so a new object means a new loop.
      // Objects A, A, B, B are fine; A, B, A is a fault.
      if (!loops.includes(event)) loops.push(event);
      else if (loops.at(-1) !== event) found.push("two beat loops");
      onTick(event);
    };
    const names = Object.keys(actions);
    const log: string[] = [];
    for (let step = 0; step < 120; step++) {
      const name = names[random(names.length)]!;
      log.push(name);
      // The result isn't awaited: the next action may come while this one is still under way.
      void actions[name]!();
      // Two times in three there is a pause of up to 249 ms; otherwise the next action follows at
      // once.
      if (random(3)) await new Promise((resolve) => setTimeout(resolve, random(250)));
    }
    Conductor.stop();
    // A higher number after the wait means that a new loop has begun since the stop.
    const ticks = loops.length;
    await new Promise((resolve) => setTimeout(resolve, 1500));
    if (Conductor.playing()) found.push("the button says playing after: " + log.slice(-5).join());
    if (AudioManager.mixer!.allPlaybacks().length > 0)
      found.push("notes left hanging after: " + log.slice(-5).join());
    if (loops.length !== ticks) found.push("beats after the stop");
    // Silence alone could also mean a broken engine, so it has to start once more.
    void Conductor.play();
    await new Promise((resolve) => setTimeout(resolve, 1000));
    if (!Conductor.playing()) found.push("it doesn't play any more");
    Conductor.stop();
    return [...new Set(found)];
  }, 11);
  expect(faults).toEqual([]);
  expect(site.complaints()).toEqual([]);
});
