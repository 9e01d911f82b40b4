/*
 * Plays the browser's side of the data connection for tests. `connect` opens the socket, sends the
 * greeting and waits for the welcome; after that `subscribe` and `call` each send a message and
 * wait for the answer that bears their id. Incoming messages all pass through `receive`, which
 * records them, updates the copies and then wakes whoever waits in `until`. `next` builds on that
 * by searching the recorded messages.
 */
import { WebSocket } from "ws";
import type { DataRecord, PageMessage, ServerMessage } from "../../types/DataMessages";
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import { MethodError } from "../../types/MethodError";
import { newRecordId } from "../../types/newRecordId";

type Message<T extends ServerMessage["t"]> = Extract<ServerMessage, { t: T }>;

/** A page's end of the data connection, as bare as a test needs it. */
export class TestPage {
  /**
   * Stays the same over reconnects, so the server can recognise the page.
   */
  readonly client = newRecordId();
  /** All messages of the present connection, in order. */
  messages: ServerMessage[] = [];
  /** Copies by subscription number, then id. */
  readonly copies = new Map<number, Map<string, DataRecord>>();
  user: string | null = null;
  socket!: WebSocket;
  closed!: Promise<{ code: number; reason: string }>;
  /**
   * One check for each `until` in progress, run after every message.
   */
  private readonly watchers = new Set<() => void>();
  private lastCall = 0;

  constructor(
    private readonly address: string,
    public token?: string,
  ) {}

  async connect(): Promise<Message<"welcome">> {
    // Without this, `next` would find the welcome of the previous connection. The copies, in
    // contrast, are kept.
    this.messages = [];
    await this.open();
    this.send({ t: "hello", v: 1, client: this.client, ...(this.token && { token: this.token }) });
    return this.next("welcome");
  }

  /** Opens the socket without a greeting. */
  async open(): Promise<void> {
    // Browsers pack whatever they send.
    const socket = new WebSocket(`${this.address.replace("http", "ws")}/data`, {
      perMessageDeflate: { threshold: 0 },
    });
    this.socket = socket;
    // Resolves instead of rejecting, so that a test may await the end of a connection as an
    // ordinary result.
    this.closed = new Promise((resolve) =>
      socket.on("close", (code, reason) => resolve({ code, reason: String(reason) })),
    );
    // An "error" event without a listener would be thrown and end the test run; "close" follows it
    // anyway.
    socket.on("error", () => {});
    socket.on("message", (data) => this.receive(fromDatedJson(String(data)) as ServerMessage));
    await new Promise((resolve) => socket.once("open", resolve));
  }

  /** Loses the connection without a word. */
  drop(): void {
    // Ends the socket without the closing handshake, so `closed` gives code 1006.
    this.socket.terminate();
  }

  send(message: PageMessage): void {
    this.socket.send(toDatedJson(message));
  }

  /**
   * Gives the live map, which later messages go on changing. The number must be new on this
   * connection, or an older "ready" would match at once.
   */
  async subscribe(id: number, name: string): Promise<Map<string, DataRecord>> {
    this.send({ t: "sub", id, name });
    await this.next("ready", (message) => message.id === id);
    return this.copyOf(id);
  }

  /**
   * Passing an `id` allows a call to be repeated, for instance after a reconnect. On the same
   * connection, the answer already recorded would be found.
   */
  async call<T = unknown>(m: string, a?: unknown, id = ++this.lastCall): Promise<T> {
    // Keeps automatic ids clear of given ones: after a call with id 7 the next one gets 8.
    this.lastCall = Math.max(this.lastCall, id);
    this.send({ t: "call", id, m, a });
    const { r, e } = await this.next("done", (message) => message.id === id);
    if (e) throw new MethodError(e.error, e.reason);
    return r as T;
  }

  /** The first message of the kind since connecting, past or to come. */
  async next<T extends ServerMessage["t"]>(
    t: T,
    matches: (message: Message<T>) => boolean = () => true,
  ): Promise<Message<T>> {
    const find = () => this.messages.find((each) => each.t === t && matches(each as Message<T>));
    await this.until(() => find() !== undefined);
    return find() as Message<T>;
  }

  /** Fails when the connection ends before. */
  async until(condition: () => boolean): Promise<void> {
    // Holds on to the end of this connection, as a reconnect replaces the field.
    const { closed } = this;
    let watcher = () => {};
    const met = new Promise<void>((resolve) => {
      watcher = () => condition() && resolve();
      this.watchers.add(watcher);
      // The condition may hold already, and then no further message need come.
      watcher();
    });
    const ended = closed.then(({ code, reason }) => {
      throw new Error(`Closed with ${code} ${reason}`);
    });
    // If the condition holds from the start, `met` wins even on a closed connection. The race also
    // takes care of a later rejection of `ended`, so closing after success isn't reported as
    // unhandled.
    await Promise.race([met, ended]).finally(() => this.watchers.delete(watcher));
  }

  copyOf(subscription: number): Map<string, DataRecord> {
    let copy = this.copies.get(subscription);
    if (!copy) this.copies.set(subscription, (copy = new Map()));
    return copy;
  }

  private receive(message: ServerMessage): void {
    this.messages.push(message);
    if (message.t === "ping") this.send({ t: "pong" });
    if (message.t === "docs" || message.t === "welcome") {
      // Undefined means that the message says nothing of the user; null is a value of its own.
      if (message.user !== undefined) this.user = message.user;
      for (const { s, put, del } of message.d) {
        // A record replaces the earlier copy whole; nothing is merged.
        for (const record of put ?? []) this.copyOf(s).set(record._id, record);
        for (const id of del ?? []) this.copyOf(s).delete(id);
      }
    }
    // Comes last, so that conditions see the new message and copies. The loop runs over a
    // snapshot, which keeps changes to the set out of this round.
    for (const watcher of [...this.watchers]) watcher();
  }
}
