import { makeStub } from "./makeStub";

export interface NewAccount {
  firstName: string;
  lastName: string;
  email: string;
  /** The mailed code, which `rpcCheckLoginCode` has accepted. */
  code: string;
  utcOffset: number;
  timeZone: string;
  utm: { campaign?: string; medium?: string; source?: string; term?: string; content?: string };
}

export const rpcLookUpEmailAddress = makeStub<{ email: string }, { verified: boolean; hasPassword: boolean }>(
  "accounts.lookupEmail",
);
export const rpcSendLoginCode = makeStub<{ email: string }>("accounts.sendLoginCode");
/** Without `userId` in the answer, the address has no account yet. */
export const rpcCheckLoginCode = makeStub<{ email: string; code: string }, { userId?: string }>(
  "accounts.checkCode",
);
export const rpcCreatePasswordlessUserAccount = makeStub<NewAccount>("accounts.createUserPasswordless");
export const rpcSetPasswordlessFlag = makeStub<{ passwordless: false }>("accounts.setPasswordless");
