export { checkOfflineStorageAvailable } from "./checkOfflineStorageAvailable";
export { checkForSpace, getStorageSpace } from "./storageSpace";
export type { StorageSpace } from "./storageSpace";
