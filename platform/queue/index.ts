export { UploadQueue } from "./UploadQueue";
export type { ChangeKind, QueuedChange, UploadQueueOptions } from "./UploadQueue";
