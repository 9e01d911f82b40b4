import { createHash, randomBytes } from "node:crypto";

export function newToken(): string {
  return randomBytes(32).toString("base64url");
}

/** Tokens are long and random, so a plain hash keeps them secret; looking one up compares only hashes. */
export function hashToken(token: string): string {
  return createHash("sha256").update(token).digest("base64url");
}
