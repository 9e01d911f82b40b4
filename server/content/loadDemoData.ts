/*
 * Fills a store with the demo people and gives them copies of library songs, lists and a medley.
 * The demo data names people by email and songs by position, so both are first resolved to ids,
 * and the people are inserted before anything that belongs to them.
 */
import { splitSongLabel } from "../../imports/lib/names";
import { newRecordId } from "../../types/newRecordId";
import type { IndexEntry } from "../store/Songs";
import type { Store } from "../store/Store";
import { demoCopies, demoLists, demoMedleys, demoUsers } from "./demoData";

/** Adds people with music of their own, unless one of them is here already. */
export function loadDemoData(store: Store): void {
  // One known email is enough to skip everything, also for people who are missing.
  if (demoUsers.some(({ email }) => store.users.findByEmail(email))) return;
  store.change(() => {
    const ids = new Map(demoUsers.map(({ email }) => [email, newRecordId()]));
    for (const user of demoUsers) store.users.insert({ ...user, _id: ids.get(user.email)! });

    // Sorting by name gives the positions their meaning; they shift when the library changes.
    const library = store.songs.indexOf(null).sort((a, b) => a.name.localeCompare(b.name));
    // Positions past the end are dropped: in a library of ten songs, [0, 5, 13] gives two.
    const pick = (numbers: number[]): IndexEntry[] => numbers.flatMap((number) => library[number] ?? []);
    const now = new Date(store.clock.now());
    const ownedBy = (email: string) => ({
      _id: newRecordId(),
      userId: ids.get(email)!,
      createdAt: now,
      updatedAt: now,
    });

    for (const { owner, song } of demoCopies)
      for (const { _id } of pick([song])) {
        const { name, tpm, key, timeSignature, sections, band, presetId, notes } = store.songs.find(_id)!;
        const content = { tpm, key, timeSignature, sections, band, presetId, notes };
        store.songs.insert(ownedBy(owner), { name: `${splitSongLabel(name).title} [my way]`, ...content });
      }
    for (const { owner, name, songs, sharedWith } of demoLists) {
      const list = ownedBy(owner);
      store.lists.insert({ _id: list._id, ownerId: list.userId, name });
      for (const { _id } of pick(songs)) store.lists.addItem(list._id, _id);
      if (sharedWith) store.lists.addMember(list._id, ids.get(sharedWith)!);
    }
    for (const { owner, bpm, songs } of demoMedleys) {
      const medleySongs = pick(songs).map(({ _id }) => ({ _id }));
      const name = pick(songs)
        .map((song) => splitSongLabel(song.name).title)
        .join(" / ");
      // The name is empty when no song was found, and then no medley is made.
      if (name) store.medleys.insert(ownedBy(owner), { name, bpm, medleySongs });
    }
  });
}
