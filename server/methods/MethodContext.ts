import type { SignIn } from "../store/SignIns";
import type { StoredUser } from "../store/StoredUser";
import type { Services } from "../Services";

/** What a method works with besides its argument. */
export interface MethodContext extends Services {
  /** The signed-in user as stored now. Reading it refuses the call of a signed-out page. */
  readonly user: StoredUser;
  /** The same for methods open to all: null when signed out. */
  readonly visitor: StoredUser | null;
  /** What the page is signed in by; it names the administrator who acts as the user, if one does. */
  readonly signIn: SignIn | null;
  /** The network address the page calls from. */
  readonly source: string;
  /** Runs `fn` in one transaction that also keeps its result as this call's answer. */
  answerOnce<T>(fn: () => T): T;
  /** Makes the page act under another sign-in. */
  changeSignIn(signIn: SignIn | null): void;
}
