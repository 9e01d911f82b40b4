/*
 * Registers methods for staff: a listing of all users and songs, the monthly figures of visits,
 * and signing in as another user. Each checks a permission of its own before it reads the store.
 * Only impersonation changes anything: it adds a sign-in for the other user, switches the caller
 * to it and returns its token.
 */
import { z } from "zod";
import { Roles } from "../../imports/roles/Roles";
import { MethodError } from "../../types/MethodError";
import { OwnerNames } from "../feed/OwnerNames";
import { method, noArgument } from "./method";

method("godModeData", noArgument, ({ user, store }) => {
  Roles.checkPermission(user, "songs.indexAllUsersSongs");
  const names = new OwnerNames(store);
  // Only the two names are taken from a profile, so a field added to profiles later isn't sent
  // unless it is listed here.
  return {
    users: store.users.all().map(({ _id, emails, createdAt, roles, profile }) => ({
      _id,
      emails,
      createdAt,
      roles,
      profile: { firstName: profile.firstName, lastName: profile.lastName },
    })),
    songs: store.songs.wholeIndex().map((song) => names.addTo(song)),
  };
});

method("getMonthlyActiveUsers", noArgument, ({ user, store }) => {
  Roles.checkPermission(user, "metrics.view");
  return store.visits.perMonth();
});

method(
  "impersonateUser",
  z.string().max(50),
  ({ user, signIn, store, log, changeSignIn }, id) => {
    Roles.checkPermission(user, "impersonate");
    const other = store.users.find(id);
    if (!other) throw new MethodError("user-not-found", "User not found");
    // Otherwise an impersonator could give themselves any right.
    if (other.roles.length > 0 && !Roles.userHasRole(user, "admin"))
      throw new MethodError("unauthorized", "The user has no permission to perform this action");
    // If the caller is impersonating already, the first actor is kept: when A acts as B and goes
    // on to C, the record names A, not B.
    const actor = signIn!.actor ?? user._id;
    const token = store.change(() => store.signIns.add(id, actor));
    log.info("impersonation", { user: id, actor });
    // The administrator's own sign-in stays: a reload of the page goes back to it.
    changeSignIn(store.signIns.find(token)!);
    return { token };
  },
  { secret: true },
);
