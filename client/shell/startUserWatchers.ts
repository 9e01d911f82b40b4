/*
 * Connects the signed-in user to roles, the profile, error reports and analytics. The reporting
 * autorun is detached and keeps following the user, while analytics and the time zone are handled
 * once, when a user id first appears.
 */
import { trackUserAnalytics } from "../../imports/analytics/trackUserAnalytics";
import { currentTimeZone } from "../../imports/browser/currentTimeZone";
import { fullName } from "../../imports/lib/names";
import { rpcUpdateTZ } from "../../imports/methods/user";
import { Roles } from "../../imports/roles/Roles";
import { setupUsersCollection } from "../../imports/user/setupUsersCollection";
import { userIsBeingImpersonated } from "../../imports/user/userIsBeingImpersonated";
import { UserProfile } from "../../imports/user/UserProfile";
import { Account } from "../../platform/connection";
import { autorun, nonreactive, waitUntilReactive } from "../../platform/reactive";
import { Reports } from "../../platform/reports";

/** What follows the signed-in user for the life of the page. */
export function startUserWatchers(): void {
  Roles.findUser = (id) => {
    // The untracked read keeps role lookups from subscribing their caller. Only the signed-in user
    // can be found; another id gives undefined.
    const user = nonreactive(() => Account.user("roles"));
    return user?._id === id ? user : undefined;
  };
  setupUsersCollection().catch(Reports.exception);
  UserProfile.start();
  autorun(
    () => {
      const user = Account.user("profile.firstName", "profile.lastName", "emails");
      // During impersonation the reports keep the identity set before, so errors are not filed
      // under the impersonated user.
      if (userIsBeingImpersonated.get()) return;
      Reports.setUser(
        user && {
          id: user._id,
          username: fullName(user.profile?.firstName, user.profile?.lastName),
          email: user.emails?.[0]?.address,
        },
      );
    },
    { detached: true },
  );
  // The promise settles once, so signing in again on the same page does not repeat these calls.
  void waitUntilReactive(() => Account.userId()).then(() => {
    trackUserAnalytics();
    const { utcOffset, name } = currentTimeZone;
    rpcUpdateTZ({ utcOffset, timeZone: name }).catch(() => {});
  });
}
