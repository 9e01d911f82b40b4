export { animate, animateFrom, flash } from "./animate";
export type { Animating } from "./animate";
export { Collapse } from "./Collapse";
export { motionMs } from "./motionMs";
export { runTransition } from "./runTransition";
export { Transition } from "./Transition";
export { fade, fly, slideFade, slideFadeHorizontal } from "./transitions";
export type { TransitionDescription, TransitionOptions, TransitionType } from "./transitions";
