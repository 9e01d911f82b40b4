/*
 * Serves one page over its socket. The first message must be hello, which finds the sign-in, opens
 * subscription 0 for the user and sends the welcome; after it the page may subscribe and call.
 * Calls wait in a queue that one loop works off through the CallRunner, while changes from the
 * feed go out as they come, unless an answer has to go first. However the connection ends, one
 * routine closes its subscriptions and tells the owner, once.
 */
import type { WebSocket } from "ws";
import {
  dataProtocolVersion,
  silenceLimitMs,
  type PageMessage,
  type ServerMessage,
} from "../../types/DataMessages";
import { toDatedJson } from "../../types/datedJson";
import type { Feed, Reader, Subscription } from "../feed/Feed";
import { methods } from "../methods/method";
import type { Services } from "../Services";
import type { SignIn } from "../store/SignIns";
import type { Call, Caller, CallRunner } from "./CallRunner";
import { readPageMessage } from "./readPageMessage";

/**
 * The least time between two pings, however often keepAlive is called.
 */
const pingMs = 8000;
const mostWaitingCalls = 5000;
const mostSubscriptions = 100;
/** A page that does not read what it is sent must not fill the server's memory. */
const mostUnsentBytes = 64 * 2 ** 20;

/** The page is at fault; it has another connection; the server stops, or is at fault itself. */
export const closeCodes = { refused: 4000, replaced: 4001, stopping: 1001, failed: 1011 };

export interface ConnectionOwner {
  services: Services;
  feed: Feed;
  calls: CallRunner;
  build(): string;
  /** The page has said who it is. */
  greeted(connection: Connection): void;
  closed(connection: Connection): void;
}

/** One open page: its socket, its user, its subscriptions and its calls. */
export class Connection implements Reader, Caller {
  /**
   * Empty until the page has said hello, which is how receive knows whether that has happened.
   */
  client = "";
  signIn: SignIn | null = null;
  private readonly subscriptions = new Map<number, Subscription>();
  private waiting: Call[] = [];
  private working = false;
  private open = true;
  /**
   * Turned off when the server is about to stop, while the socket stays open for the answers of
   * calls already begun.
   */
  private accepting = true;
  /**
   * Taken from performance.now, which does not jump when the system's clock is set.
   */
  private lastHeard: number;
  private lastPing: number;
  /** Changes kept back until an answer has gone out. */
  private held: string[] | null = null;

  constructor(
    private readonly socket: WebSocket,
    readonly source: string,
    private readonly owner: ConnectionOwner,
  ) {
    this.lastHeard = this.lastPing = performance.now();
    socket.on("message", (data, isBinary) => this.receive(isBinary ? "" : String(data)));
    socket.on("close", () => this.end());
    // The socket closes by itself after an error; too long messages end here.
    socket.on("error", () => {});
  }

  /**
   * The changes are JSON texts already, so they are joined rather than encoded again.
   */
  changed(changes: string[]): void {
    this.sendChanges(`{"t":"docs","d":[${changes.join()}]}`);
  }

  changeSignIn(signIn: SignIn | null): void {
    const before = this.signIn?.user ?? null;
    const user = signIn?.user ?? null;
    // Set even when nothing is sent: another sign-in of the same user has another hash, which
    // later calls must see.
    this.signIn = signIn;
    if (!this.open || user === before) return;
    // The feed moves all open subscriptions to the new user. What that changes goes out in the
    // same message as the user, so the page never shows one without the other.
    const changes = this.owner.feed.changeUser(this.subscriptions.values(), user);
    this.sendChanges(`{"t":"docs","d":[${changes.join()}],"user":${JSON.stringify(user)}}`);
  }

  /** Those not begun are sent again by the page when it has connected to the next server. */
  refuseCalls(): void {
    this.accepting = false;
    this.waiting = [];
  }

  /** Asks for a sign of life now and then; closes when none has come for long. */
  keepAlive(): void {
    const now = performance.now();
    // The socket is cut without a closing handshake, as a silent page would not answer one. Its
    // close event then leads to end.
    if (now - this.lastHeard > silenceLimitMs) return this.socket.terminate();
    if (now - this.lastPing < pingMs) return;
    this.lastPing = now;
    this.send({ t: "ping" });
  }

  send(message: ServerMessage): void {
    this.sendText(toDatedJson(message));
  }

  close(code: number, reason: string): void {
    this.socket.close(code, reason);
    // Ends at once instead of waiting for the socket's close event, which may come late. When the
    // event comes, end finds the connection closed and does nothing.
    this.end();
  }

  private receive(text: string): void {
    if (!this.open) return;
    // Whatever the page sends counts as a sign of life, not only an answer to a ping.
    this.lastHeard = performance.now();
    const message = readPageMessage(text);
    if (!message) return this.close(closeCodes.refused, "This is no message of the data connection");
    // Refuses both wrong cases with one comparison: a hello when the client is known (true and
    // true), and anything else when it is not (false and false).
    if ((message.t === "hello") === (this.client !== ""))
      return this.close(closeCodes.refused, "A page says hello once, and first");
    try {
      this.handle(message);
    } catch (error) {
      this.owner.services.log.error("unexpected error", error, { message: message.t });
      this.close(closeCodes.failed, "Something went wrong on the server");
    }
  }

  private handle(message: PageMessage): void {
    switch (message.t) {
      case "hello":
        return this.greet(message);
      case "sub":
        return this.subscribe(message.id, message.name);
      case "unsub": {
        const subscription = this.subscriptions.get(message.id);
        // Unsubscribing from a number that is not open is let pass without complaint.
        if (subscription) this.owner.feed.close(subscription);
        this.subscriptions.delete(message.id);
        return;
      }
      case "call":
        // Dropped without an answer, so the page knows that it has to send the call again.
        if (!this.accepting) return;
        if (this.waiting.length >= mostWaitingCalls)
          return this.close(closeCodes.refused, "Too many calls are waiting");
        this.waiting.push(message);
        // One loop is enough: if it is running, it will come to the new call by itself.
        if (!this.working) void this.work();
    }
  }

  private greet({ v, client, token }: Extract<PageMessage, { t: "hello" }>): void {
    if (v !== dataProtocolVersion)
      return this.close(closeCodes.refused, "This page is of another version. Please reload");
    const { store } = this.owner.services;
    this.client = client;
    this.owner.greeted(this);
    // An unknown or missing token is no error; the page is then simply signed out.
    this.signIn = (token && store.signIns.find(token)) || null;
    if (this.signIn) this.prolong(this.signIn);
    const user = this.signIn?.user ?? null;
    // Number 0 belongs to the user's own data and is taken here, so a page cannot open it with a
    // sub message.
    const { subscription, first } = this.owner.feed.subscribe(this, 0, "user", user)!;
    this.subscriptions.set(0, subscription);
    this.sendText(
      `{"t":"welcome","user":${JSON.stringify(user)},"build":${JSON.stringify(this.owner.build())},"d":[${first.join()}]}`,
    );
  }

  /**
   * A failure is only logged, because thrown on it would close the connection in receive.
   */
  private prolong(signIn: SignIn): void {
    const { store, log } = this.owner.services;
    try {
      store.change(() => store.signIns.prolong(signIn));
    } catch (error) {
      // With a full disk pages can at least read.
      log.error("sign-in not prolonged", error);
    }
  }

  private subscribe(id: number, name: string): void {
    if (this.subscriptions.has(id))
      return this.close(closeCodes.refused, "Subscription numbers are used once");
    // Subscription 0 counts too, which leaves the page 99 of its own.
    if (this.subscriptions.size >= mostSubscriptions)
      return this.close(closeCodes.refused, "Too many subscriptions are open");
    const opened = this.owner.feed.subscribe(this, id, name, this.signIn?.user ?? null);
    if (opened) {
      this.subscriptions.set(id, opened.subscription);
      // Sent one by one, which keeps each message small when a subscription begins with much data.
      for (const change of opened.first) this.changed([change]);
    }
    // Also sent when the feed has opened nothing, so that the page does not wait for ever.
    this.send({ t: "ready", id });
  }

  /** Runs the calls one after another, and lets other pages have their turn in between. */
  private async work(): Promise<void> {
    this.working = true;
    while (this.open && this.waiting.length > 0) {
      const call = this.waiting.shift()!;
      const answered = this.answer(call);
      // Methods marked outside are not waited for, so a slow one does not hold up the calls behind
      // it. Their answers can therefore come out of order.
      if (!methods.get(call.m)?.outside) await answered;
      // Awaiting a finished promise would not let the event loop reach other sockets; setImmediate
      // does.
      if (this.waiting.length > 0) await new Promise(setImmediate);
    }
    this.working = false;
  }

  private async answer(call: Call): Promise<void> {
    const answersFirst = methods.get(call.m)?.answersFirst;
    // Must be set before the call runs, because the changes to hold back arise while it runs.
    if (answersFirst) this.held = [];
    const answer = await this.owner.calls.run(this, call);
    this.send({ t: "done", id: call.id, ...answer });
    if (!answersFirst) return;
    const held = this.held!;
    // Cleared before the held texts go out, so that later changes are sent directly again. The
    // texts keep the order in which they came.
    this.held = null;
    for (const text of held) this.sendText(text);
  }

  private sendChanges(text: string): void {
    if (this.held) this.held.push(text);
    else this.sendText(text);
  }

  private sendText(text: string): void {
    if (!this.open) return;
    // bufferedAmount is what the socket has accepted but not yet sent. Past 64 MiB the page is cut
    // off.
    if (this.socket.bufferedAmount > mostUnsentBytes) return this.socket.terminate();
    this.socket.send(text);
  }

  private end(): void {
    if (!this.open) return;
    // Set first, so that nothing below can send to the page or get in here a second time.
    this.open = false;
    // The loop in work stops after the call it is running; that call is not broken off, and its
    // answer is dropped by sendText.
    this.waiting = [];
    for (const subscription of this.subscriptions.values()) this.owner.feed.close(subscription);
    this.subscriptions.clear();
    this.owner.closed(this);
  }
}
