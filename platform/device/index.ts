export { bridgesOnPage, device, isTouchDevice } from "./deviceFacts";
export type { DeviceFacts } from "./deviceFacts";
export { getLocalStorageSafe, setCookie, setLocalStorageSafe } from "./localStorage";
export { deleteStore, openStore } from "./openStore";
export type { Store } from "./openStore";
export { viewport } from "./viewport";
