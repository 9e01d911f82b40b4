import type { UserDocument } from "../../types/UserDocument";
import { getLocalStorageSafe, setLocalStorageSafe } from "../device";
import type { ReadableCollection } from "../documents";
import { nonreactive, PendingCounter, ReactiveValue, waitUntilReactive } from "../reactive";
import type { DataConnection } from "./DataConnection";

interface StoredSignIn {
  userId: string;
  token: string;
}

export type Credentials =
  | { email: string; password: string }
  | { email: string; code: string }
  | { magicCode: string }
  | { newEmailVerificationToken: string };

const storageKey = "qm-sign-in";

/** Who uses this page. The stored sign-in makes the user known at once, also without a connection. */
export class UserAccount {
  private readonly id = new ReactiveValue<string | null>(null);
  private readonly signingIn = new PendingCounter();
  private readonly signingOut = new PendingCounter();
  /** The stored sign-in has not been answered yet. */
  private readonly unconfirmed = new ReactiveValue(false);
  private readonly users: ReactiveValue<ReadableCollection<UserDocument>>;
  private stored: StoredSignIn | undefined;
  /** Acting as another user ends with the page. */
  private borrowedToken: string | undefined;

  constructor(private readonly connection: DataConnection) {
    this.users = new ReactiveValue(connection.collection<UserDocument>("users"));
    this.stored = readStored();
    if (this.stored) {
      this.id.set(this.stored.userId);
      this.unconfirmed.set(true);
    }
    connection.token = () => this.borrowedToken ?? this.stored?.token;
    connection.onUser = (userId) => this.become(userId);
  }

  userId(): string | null {
    return this.id.get();
  }

  /** The signed-in user's record. Readers wake only for the fields they name; dotted names reach inside. */
  user(...fields: string[]): UserDocument | undefined {
    const id = this.userId();
    if (!id) return undefined;
    return this.users.get().findOne(id, fields.length > 0 ? { fields } : {});
  }

  /** Reads users from the device's copy from now on. */
  readUsersFrom(collection: ReadableCollection<UserDocument>): void {
    this.users.set(collection);
  }

  loggingIn(): boolean {
    return !this.signingIn.isZero() || (this.unconfirmed.get() && this.connection.status() === "connecting");
  }

  loggingOut(): boolean {
    return !this.signingOut.isZero();
  }

  /** Resolves when the user and their record are there. A failure leaves the present user signed in. */
  signIn(credentials: Credentials): Promise<void> {
    return this.signInBy("accounts.signIn", credentials);
  }

  verifyEmail(token: string): Promise<void> {
    return this.signInBy("accounts.verifyEmail", { token });
  }

  resetPassword(token: string, password: string): Promise<void> {
    return this.signInBy("accounts.resetPassword", { token, password });
  }

  async requestPasswordReset(email: string): Promise<void> {
    await this.connection.call("accounts.requestPasswordReset", { email });
  }

  /** Ends the sign-in on the server; without a connection it fails, and the user stays. */
  async signOut(): Promise<void> {
    await during(this.signingOut, this.connection.callWithoutRetry("accounts.signOut"));
    this.forget();
    this.become(null);
  }

  /** Forgets the sign-in on this device only. */
  signOutHere(): void {
    const { connection } = this;
    const wasOffline = connection.status() === "offline";
    this.forget();
    connection.disconnect();
    this.become(null);
    if (!wasOffline) connection.reconnect();
  }

  /** Acts as another user until the page reloads. */
  async impersonate(userId: string): Promise<void> {
    const { token } = (await during(this.signingIn, this.connection.call("impersonateUser", userId))) as {
      token: string;
    };
    this.borrowedToken = token;
    await this.connectAs(userId);
  }

  private async signInBy(method: string, argument: unknown): Promise<void> {
    const signIn = (await during(this.signingIn, this.connection.call(method, argument))) as StoredSignIn;
    this.borrowedToken = undefined;
    this.store(signIn);
    await this.connectAs(signIn.userId);
  }

  /** The answer of a call that was cut off comes again, but the new connection still has the old user. */
  private async connectAs(userId: string): Promise<void> {
    if (nonreactive(() => this.id.get()) === userId) return;
    this.connection.disconnect();
    this.connection.reconnect();
    await waitUntilReactive(() => this.id.get() === userId);
  }

  /** What the server says; the user's record is there already. */
  private become(userId: string | null): void {
    this.unconfirmed.set(false);
    if (userId === null) this.forget();
    this.id.set(userId);
  }

  private forget(): void {
    // A newer sign-in made in another tab stays, and so does one's own after acting as another user.
    if (!this.borrowedToken && this.stored && readStored()?.token === this.stored.token)
      setLocalStorageSafe(storageKey, "");
    this.stored = undefined;
    this.borrowedToken = undefined;
  }

  private store({ userId, token }: StoredSignIn): void {
    this.stored = { userId, token };
    setLocalStorageSafe(storageKey, JSON.stringify(this.stored));
  }
}

function readStored(): StoredSignIn | undefined {
  try {
    const stored = JSON.parse(getLocalStorageSafe(storageKey) || "null") as Partial<StoredSignIn> | null;
    return stored?.userId && stored.token ? { userId: stored.userId, token: stored.token } : undefined;
  } catch {
    return undefined;
  }
}

async function during<T>(counter: PendingCounter, work: Promise<T>): Promise<T> {
  counter.inc();
  try {
    return await work;
  } finally {
    counter.dec();
  }
}
