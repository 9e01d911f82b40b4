/*
 * Brings a new user from the library to a song that can be played, and declares the types of the
 * engine objects that tests reach inside the page. The declaration creates nothing: the page
 * itself sets `qmEngine`, as `engine: true` asks it to.
 */
import type { Page } from "playwright-core";
import type { AudioManager } from "../imports/audio/engine/AudioManager";
import type { SongRecorder } from "../imports/audio/recorder/SongRecorder";
import type { Conductor } from "../imports/playback/Conductor";
import type { Crnt } from "../imports/playback/Crnt";
import type { MissedAudioDeadlineTracker } from "../imports/playback/MissedAudioDeadlineTracker";
import type { UserPreferences } from "../imports/user/UserPreferences";
import type { TestOptions } from "../platform/testOptions";
import type { Site } from "./openSite";

declare global {
  /** What a page opened with the option `engine` has. */
  var qmEngine: {
    AudioManager: typeof AudioManager;
    Conductor: typeof Conductor;
    Crnt: typeof Crnt;
    MissedAudioDeadlineTracker: typeof MissedAudioDeadlineTracker;
    SongRecorder: typeof SongRecorder;
    UserPreferences: typeof UserPreferences;
  };
}

/** A new user's page with the song open and ready to play. */
export async function openSong(site: Site, name: string, options: TestOptions = {}): Promise<Page> {
  // The given options come last, so a test can replace the user or switch the engine off.
  const page = await site.visit("/app", { user: site.server.addUser(), engine: true, ...options });
  await page.getByRole("link", { name }).click();
  await page.getByRole("button", { name: "Play", exact: true }).waitFor({ timeout: 30_000 });
  // The button may be there before the audio is, so both are waited for.
  await page.waitForFunction(() => qmEngine.Conductor.ready());
  return page;
}
