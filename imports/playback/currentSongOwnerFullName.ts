import { fullName } from "../lib/names";
import { Crnt } from "./Crnt";

/** Whose song, or else whose medley, is loaded. */
export function currentSongOwnerFullName(): string | undefined {
  const music = Crnt.song() ?? Crnt.medley();
  return fullName(music?.userFirst(), music?.userLast()) || undefined;
}
