/*
 * Turns a page's call into an answer and sees to it that a call sent again after a lost connection
 * gets the first answer. A repeat is looked for in three places: among running calls, among
 * answers with secrets held in memory, and among answers kept in the store. Only then is the
 * method run, after its argument was checked. Errors become failure answers and are logged; they
 * are not kept, so a repeated call that had failed is tried anew.
 */
import type { CallFailure, PageMessage } from "../../types/DataMessages";
import { MethodError } from "../../types/MethodError";
import { checkRecord } from "../../types/schemas/checkRecord";
import type { MethodContext } from "../methods/MethodContext";
import { methods, type Method } from "../methods/method";
import type { Services } from "../Services";
import type { SignIn } from "../store/SignIns";

export type Call = Extract<PageMessage, { t: "call" }>;

export type Answer = { r?: unknown } | { e: CallFailure };

/** The page that calls. */
export interface Caller {
  client: string;
  source: string;
  signIn: SignIn | null;
  changeSignIn(signIn: SignIn | null): void;
}

/**
 * How long a page has to come back for an answer with a token; such answers are held in memory.
 */
const keepSecretMs = 10 * 60_000;
const slowMs = 500;

/** Runs the calls of all pages, each once however often it comes. */
export class CallRunner {
  private readonly running = new Map<string, Promise<Answer>>();
  /** Answers that hold a token, with the sign-in that the call has brought about. */
  private readonly secrets = new Map<string, { answer: Answer; signIn: SignIn | null; time: number }>();

  constructor(private readonly services: Services) {}

  async run(caller: Caller, call: Call): Promise<Answer> {
    // Call ids are the page's own numbers, so only together with the client do they name one call.
    const key = `${caller.client} ${call.id}`;
    const known = this.running.get(key);
    if (known) {
      const answer = await known;
      // The call may have signed in the caller of a connection now gone; the new connection needs
      // that sign-in too.
      this.repeatSignIn(caller, key);
      return answer;
    }
    if (this.repeatSignIn(caller, key)) return this.secrets.get(key)!.answer;
    const stored = this.services.store.calls.find(caller.client, call.id);
    // Only answers given through answerOnce are found here.
    if (stored) return { r: stored.answer };

    // There is no await between the look at running and the entry below, so a second copy of the
    // call cannot slip in between.
    const answer = this.answer(caller, call, key);
    this.running.set(key, answer);
    try {
      // The await matters: without it the entry would be deleted while the call still runs.
      return await answer;
    } finally {
      this.running.delete(key);
    }
  }

  /** Lets running calls end. */
  async settled(): Promise<void> {
    await Promise.allSettled(this.running.values());
  }

  forgetOldSecrets(): void {
    // Compares with the time the answer was made; repeating it does not extend its life.
    const before = this.services.clock.now() - keepSecretMs;
    for (const [key, { time }] of this.secrets) if (time < before) this.secrets.delete(key);
  }

  private async answer(caller: Caller, call: Call, key: string): Promise<Answer> {
    const start = performance.now();
    let failure: CallFailure | undefined;
    try {
      const method = methods.get(call.m);
      if (!method)
        throw new MethodError("method-not-found", "This action is not known to the server. Please reload.");
      const answer = { r: await this.perform(method, caller, call) };
      // Read after the method has run, so this is the sign-in the call has brought about, not the
      // one it began with.
      if (method.secret)
        this.secrets.set(key, { answer, signIn: caller.signIn, time: this.services.clock.now() });
      return answer;
    } catch (error) {
      failure = this.failureOf(error, call.m);
      return { e: failure };
    } finally {
      const ms = Math.round(performance.now() - start);
      // Quick successes are not logged. A name that is no known method is logged as "unknown", so
      // text from the page stays out of the log.
      if (failure || ms > slowMs)
        this.services.log.info(failure ? "method failed" : "slow method", {
          method: methods.has(call.m) ? call.m : "unknown",
          code: failure?.error,
          user: caller.signIn?.user,
          ms,
        });
    }
  }

  private perform(method: Method, caller: Caller, call: Call): unknown {
    const { limits } = this.services;
    // Counted before the argument is checked, so malformed calls use up the limit as well.
    if (!caller.signIn && method.name.startsWith("accounts.")) limits.use("signedOutAccounts", caller.source);
    const argument = checkRecord(method.argument, call.a);
    if (argument.refusal !== undefined) throw new MethodError("bad-request", argument.refusal);
    return method.run(this.context(caller, call), argument.value);
  }

  private context(caller: Caller, call: Call): MethodContext {
    const { store } = this.services;
    return {
      ...this.services,
      source: caller.source,
      // These are getters because the sign-in can change while the method runs. Copying the
      // context with a spread would read them at once, and user would throw for a signed-out page.
      get signIn() {
        return caller.signIn;
      },
      get visitor() {
        return caller.signIn ? (store.users.find(caller.signIn.user) ?? null) : null;
      },
      get user() {
        const user = this.visitor;
        if (!user) throw new MethodError("unauthorized", "The user has no permission to perform this action");
        return user;
      },
      // The work and the keeping of its answer share one store.change, so that a repeated call
      // finds the answer instead of doing the work twice. As fn runs inside it, it has to be
      // synchronous.
      answerOnce: (fn) =>
        store.change(() => {
          const answer = fn();
          store.calls.keep(caller.client, call.id, answer);
          return answer;
        }),
      changeSignIn: (signIn) => caller.changeSignIn(signIn),
    };
  }

  /**
   * A MethodError is meant for the user and passes with its reason. Anything else is logged in
   * full, while the page gets a general text.
   */
  private failureOf(error: unknown, method: string): CallFailure {
    if (error instanceof MethodError) return { error: error.error, reason: error.reason };
    this.services.log.error("unexpected error", error, { method });
    return { error: "internal-error", reason: "Something went wrong on the server. Please try again." };
  }

  /** A page that signed in and lost the connection before the answer came is signed in by the answer. */
  private repeatSignIn(caller: Caller, key: string): boolean {
    // Nothing is changed when the caller has that sign-in already, or when both have none.
    const secret = this.secrets.get(key);
    if (secret && secret.signIn?.hash !== caller.signIn?.hash) caller.changeSignIn(secret.signIn);
    return secret !== undefined;
  }
}
