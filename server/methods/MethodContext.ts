import type { StoredUser } from "../store/StoredUser";
import type { Services } from "../Services";

/** What a method works with besides its argument. */
export interface MethodContext extends Services {
  /** The signed-in user as stored now. Reading it refuses the call of a signed-out page. */
  readonly user: StoredUser;
  /** The same for methods open to all: null when signed out. */
  readonly visitor: StoredUser | null;
  /** The administrator who acts as this user, if one does. */
  readonly actor: string | null;
  /** The network address the page calls from. */
  readonly source: string;
  /** Runs `fn` in one transaction that also keeps its result as this call's answer. */
  answerOnce<T>(fn: () => T): T;
  /** Makes the page act under another sign-in (its token), or under none. */
  signIn(token: string | null): void;
}
