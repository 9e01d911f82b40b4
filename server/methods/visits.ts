/*
 * Takes in the small reports that pages send in use: time zone, visits, version seen, minutes
 * played and forum sign-on. All of them go through `report`, which decides whether anything is
 * written at all.
 */
import { z } from "zod";
import { noArgument, writingMethod } from "./method";
import type { MethodContext } from "./MethodContext";

/** What pages report while they are used. An administrator who acts as a user leaves no such traces. */
function report<Argument extends z.ZodType>(
  name: string,
  argument: Argument,
  write: (context: MethodContext, argument: z.output<Argument>) => void,
): void {
  // Without a user, or with an actor behind the sign-in, the call still succeeds but writes
  // nothing, so pages need not know the difference. `signIn!` relies on a sign-in being there
  // whenever a user is.
  writingMethod(name, argument, (context, value) => {
    if (context.user && !context.signIn!.actor) write(context, value);
  });
}

report(
  "user.setTimeZone",
  z.object({ utcOffset: z.number(), timeZone: z.string().max(100) }),
  ({ user, store }, zone) => store.users.updatePrivate(user._id, zone),
);

report(
  "touchLastVisit",
  z.object({ cordova: z.boolean().nullish() }).nullish(),
  ({ user, store, clock }, visit) => {
    // A page may send nothing, null or no `cordova`; all of these give false. The value is written
    // anew at each visit, so it tells about the latest one.
    store.users.updatePrivate(user._id, { lastVisit: clock.now(), phoneApp: visit?.cordova === true });
    store.visits.mark(user._id);
  },
);

report(
  "touchLastVersion",
  z.object({ version: z.union([z.string().max(20), z.number()]) }),
  ({ user, store }, { version }) =>
    store.users.update(user._id, ({ profile }) => (profile.lastSeenVersion = version)),
);

// Adds exactly one per call. How often it is called decides what the number means.
report("updatePlayedMinutes", noArgument, ({ user, store }) =>
  store.users.update(user._id, (doc) => doc.playedMinutes++),
);

report("trackDiscourseSSO", noArgument, ({ user, store, clock }) =>
  store.users.updatePrivate(user._id, { lastForumSignOn: clock.now() }),
);
