import { makeStub } from "./makeStub";

export const rpcTouchLastVisit = makeStub<{ cordova?: true }>("touchLastVisit");
export const rpcTouchLastVersion = makeStub<{ version: string }>("touchLastVersion");
export const rpcUpdatePlayedMinutes = makeStub<{ inc: 1 }>("updatePlayedMinutes");
export const rpcTrackDiscourseSSO = makeStub("trackDiscourseSSO");
/** Has the server check the forum's request; gives the address that answers it. */
export const rpcSignOnToForum = makeStub<{ sso: string; sig: string }, { url: string }>("forum.signOn");
export const rpcDeleteUserAccount = makeStub<Record<string, never>>("deleteAccount");
/** Gives a token that signs in once, or nothing when signed out. */
export const rpcGetMagicLoginToken = makeStub<void, string | undefined>("getMagicLoginToken");
export const rpcSendMessageToSupport = makeStub<{ subject: string; body: string; diagnosticInfo?: unknown }>(
  "sendMessageToSupport",
);
export const rpcSendPartingFeedback = makeStub<{ name?: string; email?: string; message: string }>(
  "sendPartingFeedback",
);
