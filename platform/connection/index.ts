import { UserAccount } from "./Account";
import { DataConnection } from "./DataConnection";

export const connection = new DataConnection();
export const Account = new UserAccount(connection);

/** Rejects with the code "invocation-failed" when the connection is cut off, and at once without one. */
export function callServerMethodWithoutRetry(name: string, argument?: unknown): Promise<unknown> {
  return connection.callWithoutRetry(name, argument);
}

export type { Credentials } from "./Account";
export type { ConnectionStatus, ServerSubscription } from "./DataConnection";
