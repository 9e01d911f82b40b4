/*
 * Asks `Roles` whether the signed-in user has a named permission. Deleting also hands over the
 * song, and is refused at once for one without an id.
 */
import { Account } from "../../platform/connection";
import { Roles } from "../roles/Roles";

/** Reactive: the user's record may come after the question. */
const signedInUser = () => Account.user("roles");

export const canCreateNewSong = (): boolean => Roles.userHasPermission(signedInUser(), "songs.insert");
export const canEditSongs = (): boolean => Roles.userHasPermission(signedInUser(), "songs.updatePrivate");
export const canDeleteSong = (song: { _id?: string; userId?: string } | undefined): boolean =>
  !!song?._id && Roles.userHasPermission(signedInUser(), "songs.remove", song);
