import { AudioSystem } from "../imports/audio/AudioSystem";
import { startTickLoop } from "../imports/audio/engine/clock/startTickLoop";
import { AudioManager } from "../imports/audio/engine/AudioManager";
import { SongRecorder } from "../imports/audio/recorder/SongRecorder";
import { autoModulateNewRep, autoSpeedupNewRep } from "../imports/auto-tools/autoToolRules";
import { Band } from "../imports/band/Band";
import { CountPlayer } from "../imports/band/instruments/count/CountPlayer";
import { BandPresets } from "../imports/band/presets/BandPresets";
import { UserBandPresetManager } from "../imports/band/presets/UserBandPresetManager";
import { PageVisibilityWatcher } from "../imports/browser/PageVisibilityWatcher";
import { setMediaSession } from "../imports/browser/setMediaSession";
import { provideChartServices } from "../imports/chart/ChartServices";
import { saveSongAttributes, startSendingSongAttributes } from "../imports/library/songAttributes";
import { provideCompanions } from "../imports/playback/Companions";
import { Conductor, provideConductorParts } from "../imports/playback/Conductor";
import { Crnt } from "../imports/playback/Crnt";
import { MissedAudioDeadlineTracker } from "../imports/playback/MissedAudioDeadlineTracker";
import { startEngine } from "../imports/playback/startEngine";
import { startTrackingPlayedMinutes } from "../imports/playback/startTrackingPlayedMinutes";
import { WebAudioTimeDilationWatcher } from "../imports/playback/WebAudioTimeDilationWatcher";
import { UserPreferences } from "../imports/user/UserPreferences";
import { UserProfile } from "../imports/user/UserProfile";
import { Account } from "../platform/connection";
import { device } from "../platform/device";
import { ToastAlert } from "../platform/dialogs";
import { nonreactive } from "../platform/reactive";
import { Reports } from "../platform/reports";
import { testOptions } from "../platform/testOptions";
import { currentVersion } from "../types/currentVersion";
import { musicState } from "./reactivelyAssignBodyClasses";

function signedInUser(): { id: string; first?: string; last?: string } | undefined {
  const user = nonreactive(() => Account.user("profile.firstName", "profile.lastName"));
  return user && { id: user._id, first: user.profile?.firstName, last: user.profile?.lastName };
}

provideChartServices({
  createBand: (song) => new Band(song),
  findBandPreset: (id) => BandPresets.findById(id),
  createMedleySongPrefs: () => {
    throw new Error("Medleys make the preferences of their songs themselves");
  },
  loadedSongs: () => Crnt.songs(),
  listAutoAdvances: () => Crnt.list()?.autoAdvanceEnabled() ?? false,
  signedInUser,
  saveSongAttributes,
  recordMilestone: (name) => UserProfile.recordMilestone(name),
  hearFocusedChord: () => {},
  clientVersion: () => currentVersion,
});

provideConductorParts({
  audio: AudioManager,
  initializeAudio: () => AudioSystem.initialize(),
  startTickLoop: (options) => startTickLoop(options),
  startEngine,
  loadedSong: () => Crnt.song(),
  loadedMedley: () => Crnt.medley(),
  loadedSongs: () => Crnt.songs(),
  countIn: CountPlayer,
  countPlayer: CountPlayer,
  countsInEveryRound: () =>
    !!UserPreferences.get("countInEnabled") && !!UserPreferences.get("countInEveryTime"),
  newRound(song) {
    autoSpeedupNewRep(song);
    autoModulateNewRep(song);
  },
  watchTimeDilation(on) {
    if (on && AudioManager.mode === "web-audio")
      WebAudioTimeDilationWatcher.start(AudioManager.webAudioContext);
    else WebAudioTimeDilationWatcher.stop();
  },
  recorderArmed: () => SongRecorder.armed(),
  songEnded: () => nonreactive(() => Crnt.list()?.doAutoAdvance()),
  playbackPrevented(error) {
    Reports.exception(error);
    ToastAlert.alert(
      "Sorry, it looks like your browser is preventing playback. Try reloading the page. If you continue to see this error, please get in touch.",
      "warning",
    );
  },
});

provideCompanions({
  isSignedIn: () => nonreactive(() => Account.userId()) !== null,
  setMediaSession: (title) =>
    setMediaSession(title, {
      play: () => void Conductor.play(),
      stop: () => Conductor.stop(),
      adjustTempo: (step) => Crnt.song()?.prefs.adjustBpm(step),
    }),
});

if (testOptions().engine)
  Object.assign(globalThis, {
    qmEngine: { AudioManager, Conductor, Crnt, MissedAudioDeadlineTracker, SongRecorder, UserPreferences },
  });

musicState.set({
  isEditing: () => Crnt.song()?.editMode() ?? false,
  isReadyToPlay: () => Conductor.ready(),
  isControlBarBelow: () => true,
});
BandPresets.start();
UserBandPresetManager.startUploading();
startSendingSongAttributes();
startTrackingPlayedMinutes();
PageVisibilityWatcher.start();
document.addEventListener("visibilitychange", () => {
  if (document.hidden) Conductor.pageHidden({ appleMobile: device().isIOS });
  else Conductor.pageShown();
});
