import { PageStore } from "../../../platform/reactive";

/** What the steps of signing in hand to each other; a reload keeps it. */
export const entryStore = {
  codeEmail: () => PageStore.get("loginCode.email") as string | undefined,
  setCodeEmail: (email: string) => PageStore.set("loginCode.email", email),
  acceptedCode: () => PageStore.get("loginCode.codeForNewUser") as string | undefined,
  setAcceptedCode: (code: string) => PageStore.set("loginCode.codeForNewUser", code),
  noteCodeUse: () => PageStore.set("loginCode.lastUse", new Date()),
  inbox: () => PageStore.get("email-inbox-to-open") as string | undefined,
  setInbox: (email: string) => PageStore.set("email-inbox-to-open", email),
};
