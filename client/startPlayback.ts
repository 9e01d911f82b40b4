/*
 * Joins the playback engine to the rest of the application. It first hands the chart, conductor
 * and companion modules the functions they need, so that those modules need not import their
 * providers, and then starts the background work of presets, song attributes and played minutes.
 * Last it passes page visibility, the phone app's resume and the closing of the desktop shell on
 * to the conductor.
 */
import { AudioManager } from "../imports/audio/engine/AudioManager";
import { SongRecorder } from "../imports/audio/recorder/SongRecorder";
import { Band } from "../imports/band/Band";
import { BandPresets } from "../imports/band/presets/BandPresets";
import { UserBandPresetManager } from "../imports/band/presets/UserBandPresetManager";
import { PageVisibilityWatcher } from "../imports/browser/PageVisibilityWatcher";
import { setMediaSession } from "../imports/browser/setMediaSession";
import { provideChartServices } from "../imports/chart/ChartServices";
import { SongsCollection } from "../imports/collections/SongsCollection";
import { saveSongAttributes, startSendingSongAttributes } from "../imports/library/songAttributes";
import { provideCompanions } from "../imports/playback/Companions";
import { Conductor, provideConductorParts } from "../imports/playback/Conductor";
import { Crnt } from "../imports/playback/Crnt";
import { closePickersWithFocus } from "../imports/playback/editorPickers";
import { MissedAudioDeadlineTracker } from "../imports/playback/MissedAudioDeadlineTracker";
import { standardConductorParts } from "../imports/playback/standardConductorParts";
import { startTrackingPlayedMinutes } from "../imports/playback/startTrackingPlayedMinutes";
import { UserPreferences } from "../imports/user/UserPreferences";
import { UserProfile } from "../imports/user/UserProfile";
import { desktopShell } from "../platform/bridges";
import { Account } from "../platform/connection";
import { device } from "../platform/device";
import { nonreactive } from "../platform/reactive";
import { testOptions } from "../platform/testOptions";
import { currentVersion } from "../types/currentVersion";
import { musicState } from "./reactivelyAssignBodyClasses";

function signedInUser(): { id: string; first?: string; last?: string } | undefined {
  // Untracked, so a chart asking who is signed in does not rerun when the name changes. Signed
  // out, the result is the missing user itself.
  const user = nonreactive(() => Account.user("profile.firstName", "profile.lastName"));
  return user && { id: user._id, first: user.profile?.firstName, last: user.profile?.lastName };
}

provideChartServices({
  createBand: (song) => new Band(song),
  findBandPreset: (id) => BandPresets.findById(id),
  // Throws so that a medley relying on this service fails at once instead of getting wrong
  // preferences.
  createMedleySongPrefs: () => {
    throw new Error("Medleys make the preferences of their songs themselves");
  },
  loadedSongs: () => Crnt.songs(),
  // Without a current list there is nothing to advance to, so the answer is false.
  listAutoAdvances: () => Crnt.list()?.autoAdvanceEnabled() ?? false,
  signedInUser,
  saveSongAttributes,
  recordMilestone: (name) => UserProfile.recordMilestone(name),
  hearFocusedChord: () => {},
  clientVersion: () => currentVersion,
});

provideConductorParts(standardConductorParts);

provideCompanions({
  // Gives undefined for a song that is not in the collection.
  titleFromIndex: (id) => nonreactive(() => SongsCollection.findOne(id, { fields: ["name"] })?.name),
  isSignedIn: () => nonreactive(() => Account.userId()) !== null,
  setMediaSession: (title) =>
    setMediaSession(title, {
      play: () => void Conductor.play(),
      stop: () => Conductor.stop(),
      adjustTempo: (step) => Crnt.song()?.prefs.adjustBpm(step),
    }),
});

// The engine's parts become reachable from outside only when the test option asks for it.
if (testOptions().engine)
  Object.assign(globalThis, {
    qmEngine: { AudioManager, Conductor, Crnt, MissedAudioDeadlineTracker, SongRecorder, UserPreferences },
  });

// These are functions rather than values, so whoever calls them reactively follows the song and
// the conductor. With no song, editing counts as off.
musicState.set({
  isEditing: () => Crnt.song()?.editMode() ?? false,
  isReadyToPlay: () => Conductor.ready(),
  isControlBarBelow: () => true,
});
// The starters come after the services above are provided, so that work they set off finds them in
// place.
closePickersWithFocus();
BandPresets.start();
UserBandPresetManager.startUploading();
startSendingSongAttributes();
startTrackingPlayedMinutes();
PageVisibilityWatcher.start();
document.addEventListener("visibilitychange", () => {
  // The conductor is told whether this is iOS when the page is hidden; showing the page needs no
  // such distinction.
  if (document.hidden) Conductor.pageHidden({ appleMobile: device().isIOS });
  else Conductor.pageShown();
});
// Sent by the phone app.
document.addEventListener("resume", () => Conductor.pageShown());
// Outside the desktop shell there may be no shell object, and then no close handler is set.
void desktopShell().then((shell) =>
  shell?.onClose(() => {
    Conductor.stop();
    void AudioManager.gonnaStop(true);
  }),
);
