/** The messages of the data connection, as JSON text frames; `t` names the message. */

export const dataProtocolVersion = 1;

/** Either side closes a connection that has been silent for so long. */
export const silenceLimitMs = 20_000;

/** The server closes a connection that sends more in one message. */
export const mostBytesAMessage = 2 ** 20;

export type PageMessage =
  | { t: "hello"; v: number; client: string; token?: string }
  | { t: "sub"; id: number; name: string }
  | { t: "unsub"; id: number }
  | { t: "call"; id: number; m: string; a?: unknown }
  | { t: "pong" };

export interface DataRecord {
  _id: string;
  [field: string]: unknown;
}

/** What changed in one collection under one subscription (0: the user's own record). */
export interface CollectionChange {
  s: number;
  c: string;
  put?: DataRecord[];
  del?: string[];
}

export interface CallFailure {
  error: string;
  reason: string;
}

export type ServerMessage =
  | { t: "welcome"; user: string | null; build: string; d: CollectionChange[] }
  | { t: "docs"; d: CollectionChange[]; user?: string | null }
  | { t: "ready"; id: number }
  | { t: "done"; id: number; r?: unknown; e?: CallFailure }
  | { t: "build"; build: string }
  | { t: "ping" };
