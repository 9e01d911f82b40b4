import type { MedleyIndexRecord, SerializedMedley } from "../../types/SerializedMedley";
import type { SerializedSong } from "../../types/SerializedSong";
import type { IndexEntry } from "../store/Songs";
import type { Store } from "../store/Store";
import { OwnerNames } from "./OwnerNames";

/** A whole song as pages get it. */
export function sentSong(
  store: Store,
  id: string,
  names = new OwnerNames(store),
): SerializedSong | undefined {
  const song = store.songs.find(id);
  return song && names.addTo(song);
}

/** A whole medley as pages get it, without the entries whose songs are gone. */
export function sentMedley(
  store: Store,
  id: string,
  names = new OwnerNames(store),
): SerializedMedley | undefined {
  const medley = store.medleys.find(id);
  if (!medley) return undefined;
  const songs = new Map(store.medleys.songs(id).map((song) => [song._id, song]));
  return {
    ...names.addTo(medley),
    medleySongs: medley.medleySongs.flatMap((entry) => {
      const song = songs.get(entry._id);
      return song ? [{ ...entry, ...names.addTo(song) }] : [];
    }),
  };
}

/** What indexes and lists show of a medley. */
export function sentMedleyIndex(store: Store, medley: IndexEntry, names: OwnerNames): MedleyIndexRecord {
  const songs = store.medleys.songs(medley._id).map((song) => names.addTo(song));
  return { ...names.addTo(medley), medleySongs: songs };
}
