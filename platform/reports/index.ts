export { Reports } from "./Reports";
export type { ReportUser } from "./Reports";
export { UsageClient } from "./UsageClient";
