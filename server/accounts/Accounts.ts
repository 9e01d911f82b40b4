import { createHmac, randomBytes, randomInt } from "node:crypto";
import { existsSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import path from "node:path";
import { MethodError } from "../../types/MethodError";
import type { Store } from "../store/Store";
import { sameText } from "./sameText";
import type { Limits } from "./Limits";

/** Sign-in codes: made, checked and spent here; only their HMAC is stored. */
export class Accounts {
  private readonly key: Buffer;

  constructor(
    private readonly store: Store,
    private readonly limits: Limits,
    dataFolder: string,
  ) {
    this.key = loadKey(path.join(dataFolder, "key"));
  }

  /** Makes the address's new code, unless too many were asked for; the mail with it is up to the caller. */
  newCode(email: string): string {
    if (!this.limits.off && !this.store.codes.mayMail(email)) throw this.limits.refusal("code");
    const code = String(randomInt(10_000)).padStart(4, "0");
    this.store.change(() => this.store.codes.set(email, this.hash(email, code)));
    return code;
  }

  /** Refuses a wrong or expired code and counts the try. */
  checkCode(email: string, code: string, source: string, { mustBeAccepted = false } = {}): void {
    this.limits.check("wrongSecret", source);
    const current = this.store.codes.current(email);
    if (current && sameText(current.hash, this.hash(email, code)) && (current.accepted || !mustBeAccepted))
      return;
    this.limits.count("wrongSecret", source);
    this.store.change(() => this.store.codes.countWrong(email));
    throw new MethodError("code-refused", "That code isn’t right or has expired.");
  }

  private hash(email: string, code: string): string {
    return createHmac("sha256", this.key).update(`${email}\n${code}`).digest("base64url");
  }
}

/** Without this key the few possible codes could be tried out on a stolen database. */
function loadKey(file: string): Buffer {
  if (!existsSync(file)) {
    const unfinished = `${file}.unfinished`;
    writeFileSync(unfinished, randomBytes(32), { mode: 0o600 });
    renameSync(unfinished, file);
  }
  return readFileSync(file);
}
