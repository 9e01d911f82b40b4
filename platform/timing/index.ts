export { debounce } from "./debounce";
export { sharedPromise } from "./sharedPromise";
export { throttle } from "./throttle";
export { TimerGroup } from "./TimerGroup";
export { wait } from "./wait";
