/*
 * Connects the conductor to the application's own audio, music, preferences and messages. What can
 * change while the application runs is wrapped in functions, so the conductor gets the current
 * song, list or preference at each call and not the one from when the module was loaded.
 */
import { ToastAlert } from "../../platform/dialogs";
import { nonreactive } from "../../platform/reactive";
import { Reports } from "../../platform/reports";
import { AudioManager } from "../audio/engine/AudioManager";
import { startTickLoop } from "../audio/engine/clock/startTickLoop";
import { AudioSystem } from "../audio/AudioSystem";
import { SongRecorder } from "../audio/recorder/SongRecorder";
import { autoModulateNewRep, autoSpeedupNewRep } from "../auto-tools/autoToolRules";
import { CountPlayer } from "../band/instruments/count/CountPlayer";
import { UserPreferences } from "../user/UserPreferences";
import type { ConductorParts } from "./Conductor";
import { Crnt } from "./Crnt";
import { startEngine } from "./startEngine";
import { WebAudioTimeDilationWatcher } from "./WebAudioTimeDilationWatcher";

/** What the conductor works with in the application. */
export const standardConductorParts: ConductorParts = {
  audio: AudioManager,
  initializeAudio: () => AudioSystem.initialize(),
  startTickLoop: (options) => startTickLoop(options),
  startEngine,
  loadedSong: () => Crnt.song(),
  loadedMedley: () => Crnt.medley(),
  loadedSongs: () => Crnt.songs(),
  countIn: CountPlayer,
  countPlayer: CountPlayer,
  // Both preferences must be on, and an unset one counts as off.
  countsInEveryRound: () =>
    !!UserPreferences.get("countInEnabled") && !!UserPreferences.get("countInEveryTime"),
  newRound(song) {
    autoSpeedupNewRep(song);
    autoModulateNewRep(song);
  },
  watchTimeDilation(on) {
    // Only Web Audio has a context to watch. In another mode even a request to switch on ends up
    // stopping the watcher.
    if (on && AudioManager.mode === "web-audio")
      WebAudioTimeDilationWatcher.start(AudioManager.webAudioContext);
    else WebAudioTimeDilationWatcher.stop();
  },
  recorderArmed: () => SongRecorder.armed(),
  // Runs outside reactive tracking, so the caller does not come to depend on the list. Without a
  // list nothing happens.
  songEnded: () => nonreactive(() => Crnt.list()?.doAutoAdvance()),
  playbackPrevented(error) {
    Reports.exception(error);
    ToastAlert.alert(
      "Sorry, it looks like your browser is preventing playback. Try reloading the page. If you continue to see this error, please get in touch.",
      "warning",
    );
  },
};
