import type { SerializedMedley } from "../../types/SerializedMedley";
import type { SerializedSong } from "../../types/SerializedSong";
import type { SongUserAttributes } from "../../types/SongUserAttributes";
import type { LoadedMedley } from "./LoadedMedley";

/** The list that the player goes through. */
export interface LoadedList {
  autoAdvanceEnabled(): boolean;
  doAutoAdvance(): void;
}

/** What belongs to the loaded music without being it. Start-up provides the parts that the page has. */
export interface Companions {
  createMedley?(medley: SerializedMedley, songs: readonly SerializedSong[]): LoadedMedley;
  /** The current list, once the lists are there. Reactive. */
  findList?(listId: string): LoadedList | undefined;
  createNotepad?(notes: Pick<SongUserAttributes, "notes" | "notesVisible">): unknown;
  createReferenceManager?(songId: string | undefined): unknown;
  /** Nothing for users who may not nominate. */
  fetchNomination?(songId: string): Promise<unknown> | undefined;
  /** The name a record has in the library's index. */
  titleFromIndex?(id: string): string | undefined;
  /** What the device shows as playing. */
  setMediaSession?(title: string): void;
  isSignedIn?(): boolean;
}

let companions: Companions = {};

export function provideCompanions(provided: Companions): void {
  companions = { ...companions, ...provided };
}

export function companionsOfMusic(): Companions {
  return companions;
}
