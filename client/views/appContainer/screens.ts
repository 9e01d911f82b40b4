import { ReactiveValue } from "../../../platform/reactive";

export type ScreenName = "index" | "music" | "side";

const active = new ReactiveValue<ScreenName | "" | undefined>(undefined);
const fullyVisible = new ReactiveValue<ScreenName | "" | undefined>(undefined);

/** The screen that the address names; nothing before the first signed-in page. */
export const activeScreen = () => active.get();

/** The screen whose entering animation has finished. */
export const fullyVisibleScreen = () => fullyVisible.get();

export const setActiveScreen = (name: ScreenName | "") => active.set(name);
export const setFullyVisibleScreen = (name: ScreenName | "") => fullyVisible.set(name);
