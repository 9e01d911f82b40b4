import { z } from "zod";
import { noArgument, writingMethod } from "./method";

const Code = z.string().min(1).max(100);

writingMethod("user.milestones.record", Code, ({ user, store }, code) =>
  store.users.update(user._id, ({ milestones }) => addOnce(milestones, code)),
);

writingMethod("user.milestones.resetAll", noArgument, ({ user, store }) =>
  store.users.update(user._id, (doc) => (doc.milestones = [])),
);

writingMethod("user.hiddenMessages.add", Code, ({ user, store }, code) =>
  store.users.update(user._id, ({ profile }) => addOnce(profile.hiddenMessages, code)),
);

writingMethod("user.announcements.read", Code, ({ user, store }, code) =>
  store.users.update(user._id, ({ profile }) => addOnce(profile.announcementsRead, code)),
);

function addOnce(list: string[], entry: string): void {
  if (!list.includes(entry)) list.push(entry);
}
