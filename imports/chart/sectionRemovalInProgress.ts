import { ReactiveValue } from "../../platform/reactive";

/** True while the chart moves its sections apart or together, so that nothing else is animated. */
export const sectionRemovalInProgress = new ReactiveValue(false);
