/*
 * Plays a repeating song through an hour of simulated time on a fake sound back end and compares
 * the heap after the first minute with the heap at the end, which shows whether playing piles up
 * memory. It also counts the sounds and checks that playback is still going.
 */
import { setTimeout as wait } from "node:timers/promises";
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { nonreactive } from "../platform/reactive";
import type { SerializedSong } from "../types/SerializedSong";
import { Conductor } from "../imports/playback/Conductor";
import { Crnt } from "../imports/playback/Crnt";
import { chartFromText } from "../imports/testing/chartFromText";
import { startFakePlayback } from "../imports/testing/startFakePlayback";

export const name = "An hour of playing, sped up";

const macrotask = () => new Promise((resolve) => setImmediate(resolve));

export async function run(): Promise<void> {
  setFlagsFromString("--expose-gc");
  // The flag affects only contexts created after it is set, so gc is fetched from a new one.
  const collectGarbage = runInNewContext("gc") as () => void;
  // Stays replaced for the rest of the process; the results go through console.log.
  console.info = () => {};
  const fake = await startFakePlayback({ passTime: macrotask });
  const song = { _id: "song", name: "Long", key: "G", timeSignature: "4/4", tpm: 400 };
  const sections = chartFromText("G . C G | G . D7 G || x2 C G C G | C G D7 G || x2");
  Crnt.loadSong({ song: { ...song, sections } as unknown as SerializedSong });
  await macrotask();
  void Conductor.play();
  let sounds = 0;
  const playMinutes = async (minutes: number): Promise<number> => {
    for (let second = 0; second < minutes * 60; second += 10) {
      await fake.advance(10);
      // The stand-in remembers every sound, a real engine doesn't.
      sounds += fake.backEnd.plays.splice(0).length;
    }
    // Timers run at their own pace.
    await wait(5000);
    collectGarbage();
    return process.memoryUsage().heapUsed / 2 ** 20;
  };
  // The elements are evaluated in order: 6 steps of ten seconds, a reading, then 354 more steps
  // and the second reading.
  const [minute, hour] = [await playMinutes(1), await playMinutes(59)];
  const playing = nonreactive(() => Conductor.playing());
  console.log(`${sounds} sounds, ${playing ? "still playing" : "NO LONGER PLAYING"}`);
  console.log(`Memory: ${minute.toFixed(1)} MB after one minute, ${hour.toFixed(1)} MB after an hour`);
  Crnt.unloadMusic();
}
