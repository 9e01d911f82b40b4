import type { Announcement } from "../../types/Announcement";
import type { Publication } from "./Publication";

/** Those that are still shown. Full-screen ones come only when it is time, since they cover the page. */
export const announcements: Publication = {
  name: "announcements",
  collection: "announcements",
  timed: true,
  all: (store, user) =>
    user
      ? store.announcements
          .all()
          .filter((announcement) => isDue(announcement, store.clock.now()))
          .map((announcement) => ({ ...announcement }))
      : [],
  one: (store, user, id) => {
    const announcement = user && store.announcements.find(id);
    return announcement && isDue(announcement, store.clock.now()) ? { ...announcement } : undefined;
  },
};

function isDue({ showAt, hideAt, fullScreen }: Announcement, now: number): boolean {
  return !(hideAt && hideAt.getTime() < now) && !(fullScreen && showAt && showAt.getTime() > now);
}
