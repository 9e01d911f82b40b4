import type { UserDocument } from "../../types/UserDocument";
import { Account, connection } from "../../platform/connection";
import { GroundedCollection } from "../../platform/documents";
import { checkOfflineStorageAvailable } from "../../platform/offline/checkOfflineStorageAvailable";
import { autorun, nonreactive, waitUntilReactive } from "../../platform/reactive";

/** Keeps the signed-in user's record on this device, where that is done, so that it is there without a connection. */
export async function setupUsersCollection(): Promise<void> {
  if (!(await checkOfflineStorageAvailable())) return;
  const live = connection.collection<UserDocument>("users");
  const copy = new GroundedCollection<UserDocument>("qm-users");
  await copy.waitUntilLoaded();
  const follow = () => {
    copy.observeSource(live);
    copy.keep(live.find().fetch());
  };
  // The record must not be missed between the two.
  if (nonreactive(() => live.find().count()) > 0) follow();
  else void waitUntilReactive(() => live.find().count() > 0).then(follow);
  Account.readUsersFrom(copy);
  autorun(
    () => {
      if (Account.userId() === null) void copy.clear();
    },
    { detached: true },
  );
}
