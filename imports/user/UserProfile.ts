/*
 * Joins the user's record with changes that still wait in an upload queue, so that a read shows a
 * write before the server has it. Writes go through `record`, which queues them under an id of
 * kind and name; the queue then calls the server method for that kind. `start` also makes this the
 * store behind `UserPreferences`, so preference calls go there first and come back to the two
 * functions at the end.
 */
import { Account, callServerMethodWithoutRetry } from "../../platform/connection";
import { UploadQueue } from "../../platform/queue";
import { nonreactive } from "../../platform/reactive";
import { unique } from "../lib/lists";
import { MilestoneCodes } from "./milestoneCodes";
import type { Milestone } from "./milestoneCodes";
import type { PreferenceKey } from "./preferenceSettings";
import { UserPreferences } from "./UserPreferences";

type UserProfileChange =
  | { type: "record-milestone" | "hide-message" | "read-announcement"; code: string }
  | { type: "set-preference"; key: string; value: unknown };

/**
 * The record type demands an entry for every kind, so a new kind of change does not compile
 * without its server method.
 */
const syncMethods: Record<UserProfileChange["type"], string> = {
  "record-milestone": "user.milestones.record",
  "hide-message": "user.hiddenMessages.add",
  "read-announcement": "user.announcements.read",
  "set-preference": "user.preferences.set",
};

const changes = new UploadQueue<UserProfileChange>({
  databases: "qm-users-updates",
  send: {
    update: (change) =>
      callServerMethodWithoutRetry(
        syncMethods[change.type],
        change.type === "set-preference" ? { key: change.key, value: change.value } : change.code,
      ),
    // `record` adds nothing but updates, so a removal has nothing to tell the server.
    remove: () => Promise.resolve(),
  },
  pause: [2, 20],
  toast: "Error while syncing user data to the cloud. Will try again in 20 seconds.",
});

/** One change of each kind and name: a later one takes its place. */
const idOf = (change: UserProfileChange) =>
  `${change.type}:${change.type === "set-preference" ? change.key : change.code}`;

/** Changes are seen at once, also without a connection. The caller does not run again by its own write. */
function record(change: UserProfileChange): void {
  // Signed out, the change is dropped and not queued for whoever signs in next.
  if (nonreactive(() => Account.userId())) void changes.add("update", idOf(change), change);
}

function queuedCodes(type: UserProfileChange["type"]): string[] {
  // Preference changes have a `key` and no `code`; the `in` test leaves them out and narrows the
  // type.
  return changes
    .entries()
    .flatMap(({ record: change }) => (change.type === type && "code" in change ? [change.code] : []));
}

/** The small things a user's record remembers: features used, notices dismissed, news read, preferences. */
export const UserProfile = {
  start(): void {
    changes.start();
    UserPreferences.keepIn({ get: storedPreference, set: storePreference });
  },

  hasMilestone(name: Milestone): boolean {
    const user = Account.user("milestones");
    const code = MilestoneCodes[name];
    // The text must match what `idOf` builds, or a queued milestone would count as not reached
    // until the server's record has it.
    return !!user && (!!user.milestones?.includes(code) || changes.holds(`record-milestone:${code}`));
  },

  /** Also false while no user is known, so that hints for beginners wait. */
  notMilestone(name: Milestone): boolean {
    return !!Account.user("milestones") && !this.hasMilestone(name);
  },

  recordMilestone(name: Milestone): void {
    // Nothing is queued for a milestone that is already stored or waiting, nor while the user's
    // record is not there.
    if (nonreactive(() => this.notMilestone(name)))
      record({ type: "record-milestone", code: MilestoneCodes[name] });
  },

  announcementsRead(): string[] {
    const read = Account.user("profile.announcementsRead")?.profile?.announcementsRead ?? [];
    // A code can stand in the record and in the queue at once, hence `unique`.
    return Account.userId() ? unique([...read, ...queuedCodes("read-announcement")]) : [];
  },

  readAnnouncement(id: string): void {
    if (!nonreactive(() => this.announcementsRead()).includes(id))
      record({ type: "read-announcement", code: id });
  },

  isMessageHidden(code: string): boolean {
    const hidden = Account.user("profile.hiddenMessages")?.profile?.hiddenMessages;
    return !!Account.userId() && (!!hidden?.includes(code) || changes.holds(`hide-message:${code}`));
  },

  hideMessage(code: string): void {
    if (!nonreactive(() => this.isMessageHidden(code))) record({ type: "hide-message", code });
  },

  getPreference: (key: PreferenceKey) => UserPreferences.get(key),

  setPreference: (key: PreferenceKey, value: unknown) => UserPreferences.set(key, value),
};

/** Undefined for what was never set; null is a value. */
function storedPreference(key: PreferenceKey): unknown {
  if (!Account.userId()) return undefined;
  // The queue comes first, because the record may still hold the older value. The test is on the
  // change and not on its value, so a queued null is returned as null.
  const queued = changes.get(`set-preference:${key}`)?.record;
  if (queued?.type === "set-preference") return queued.value;
  return Account.user(`profile.preferences.${key}`)?.profile?.preferences?.[key];
}

function storePreference(key: PreferenceKey, value: unknown): void {
  record({ type: "set-preference", key, value });
}
