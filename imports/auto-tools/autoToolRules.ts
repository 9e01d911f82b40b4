import { nonreactive } from "../../platform/reactive";
import type { Song } from "../chart/Song";
import { UserPreferences } from "../user/UserPreferences";
import { upcomingKeysForAutoModulate } from "./upcomingKeysForAutoModulate";

const noLimit = 1000;

/** The song begins once more: faster, when its turn has come. */
export function autoSpeedupNewRep(song: Song): void {
  nonreactive(() => {
    const { autoSpeedup } = song.prefs;
    const { autoSpeedupState } = song.state;
    if (!autoSpeedup.enabled()) return;
    autoSpeedupState.incrementCurrentRep();
    if (autoSpeedupState.currentRep() < autoSpeedup.reps()) return;
    song.prefs.setTpm(Math.min(song.tpm() + autoSpeedup.tpmDelta(), autoSpeedup.maxTpm() ?? noLimit));
    autoSpeedupState.setCurrentRep(0);
  });
}

/** The song begins once more: in another key, when its turn has come. */
export function autoModulateNewRep(song: Song): void {
  nonreactive(() => {
    const { autoModulate } = song.prefs;
    const { autoModulateState } = song.state;
    if (!autoModulate.enabled()) return;
    autoModulateState.incrementCurrentRep();
    if (autoModulateState.currentRep() < autoModulate.reps()) return;
    const keys = upcomingKeysForAutoModulate({ song });
    if (keys.length === 0) return;
    song.setKey(keys[0]!);
    autoModulateState.setPosInSeq((autoModulateState.posInSeq() + 1) % keys.length);
    autoModulateState.setCurrentRep(0);
  });
}

/** Remembers what playback begins with. Kept until a reset, so that a restart doesn't take the faster tempo for it. */
export function rememberStartOfAutoTools(song: Song): void {
  nonreactive(() => {
    const { autoSpeedupState, autoModulateState } = song.state;
    if (!autoSpeedupState.startingBpm()) autoSpeedupState.setStartingBpm(song.bpm());
    if (!autoModulateState.startingKey()) autoModulateState.setStartingKey(song.keyHeard());
  });
}

/** Playback is over: back to the tempo it began with, if the user wants that. */
export function autoSpeedupReset(song: Song | undefined): void {
  if (!song) return;
  nonreactive(() => {
    const { autoSpeedupState } = song.state;
    const startingBpm = autoSpeedupState.startingBpm();
    if (UserPreferences.get("asReset") && song.prefs.autoSpeedup.enabled() && startingBpm)
      song.prefs.setBpm(startingBpm);
    autoSpeedupState.setStartingBpm();
  });
}

export function autoModulateReset(song: Song | undefined): void {
  if (!song) return;
  nonreactive(() => {
    const { autoModulateState } = song.state;
    if (UserPreferences.get("amReset") && song.prefs.autoModulate.enabled()) {
      const startingKey = autoModulateState.startingKey();
      if (startingKey) song.setKey(startingKey);
      autoModulateState.reset();
    }
    autoModulateState.setStartingKey();
  });
}
