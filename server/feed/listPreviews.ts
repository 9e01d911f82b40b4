import { makeListNameForSorting } from "../../imports/lib/names";
import type { ListPreview, UserDocument } from "../../types/UserDocument";
import type { Store } from "../store/Store";

/** The sizes of the user's lists, to be drawn until the lists have come. Pages wait for as many as stand here. */
export function listPreviews(store: Store, user: string): NonNullable<UserDocument["listPreviews"]> {
  const songs = store.lists.nameLengths(user);
  const previews = { own: [] as ListPreview[], shared: [] as ListPreview[] };
  const lists = store.lists
    .ofMember(user)
    .map((list) => ({ list, key: makeListNameForSorting(list.name) }))
    .sort((a, b) => a.key.localeCompare(b.key));
  for (const { list } of lists)
    previews[list.ownerId === user ? "own" : "shared"].push({
      name: list.name.length,
      songs: songs.get(list._id) ?? [],
      collapsed: list.collapsed,
    });
  return previews;
}
