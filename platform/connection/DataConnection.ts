import { dataProtocolVersion, mostBytesAMessage, silenceLimitMs } from "../../types/DataMessages";
import type { PageMessage, ServerMessage } from "../../types/DataMessages";
import { fromDatedJson, toDatedJson } from "../../types/datedJson";
import { MethodError } from "../../types/MethodError";
import { newRecordId } from "../../types/newRecordId";
import type { ReadableCollection } from "../documents";
import { ReactiveValue } from "../reactive";
import { Reports } from "../reports";
import { settings } from "../settings";
import { ServerRecords } from "./ServerRecords";

export type ConnectionStatus = "connected" | "connecting" | "waiting" | "failed" | "offline";

export interface ServerSubscription {
  /** Reactive. Stays true when the connection drops. */
  ready(): boolean;
  stop(): void;
}

interface StartOptions {
  /** Address of the data connection; by default that of the page's own server. */
  address?: string;
  /** Stands in for the browser's own. */
  WebSocket?: new (address: string) => WebSocket;
}

interface Call {
  text: string;
  resends: boolean;
  resolve(result: unknown): void;
  reject(error: MethodError): void;
}

interface OpenSubscription {
  id: number;
  name: string;
  users: number;
  ready: ReactiveValue<boolean>;
}

/** The server closes with this when the page itself is at fault: another try would end the same. */
const refusedCode = 4000;
/** The user's own record comes under this number. */
const ownRecord = 0;
const firstRetryMs = 500;
const longestRetryMs = 30_000;

/** Keeps one socket to the server, with its calls, its subscriptions and the collections they fill. */
export class DataConnection {
  /** The signed-in user as the server knows them; follows the records, so that a user has a record. */
  onUser: (userId: string | null) => void = () => {};
  /** The stored sign-in to connect with. */
  token: () => string | undefined = () => undefined;
  private readonly state = new ReactiveValue<ConnectionStatus>("offline");
  private readonly records = new ServerRecords();
  private readonly client = newRecordId();
  private readonly subscriptions = new Map<string, OpenSubscription>();
  private readonly calls = new Map<number, Call>();
  private options: StartOptions = {};
  private socket: WebSocket | null = null;
  private lastId = 0;
  private retries = 0;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;
  /** After a reconnection: what has not arrived again, and the user who belongs to the new records. */
  private refill: {
    awaited: Set<number>;
    subscriptions: OpenSubscription[];
    user: string | null | undefined;
  } | null = null;
  private greetedBefore = false;
  private build: string | undefined;
  private versionHandler: ((retry: () => void) => boolean) | undefined;

  start(options: StartOptions = {}): void {
    this.options = options;
    if (typeof window !== "undefined") {
      window.addEventListener("online", () => this.hurry());
      document.addEventListener("visibilitychange", () => !document.hidden && this.hurry());
    }
    this.reconnect();
  }

  status(): ConnectionStatus {
    return this.state.get();
  }

  connected(): boolean {
    return this.state.get() === "connected";
  }

  /** Neither connected nor connecting: what needs the server is refused, with a reason. */
  offline(): boolean {
    return !this.status().startsWith("connect");
  }

  /** Connects now if it isn't already. */
  reconnect(): void {
    if (this.socket) return;
    clearTimeout(this.retryTimer);
    this.open();
  }

  disconnect(): void {
    clearTimeout(this.retryTimer);
    this.abandon();
    this.state.set("offline");
  }

  collection<T>(name: string): ReadableCollection<T & { _id: string }> {
    return this.records.collection<T>(name);
  }

  /** Waits for a connection. Cut off, the call is sent again under its old id, and the server runs it once. */
  call(name: string, argument?: unknown): Promise<unknown> {
    return this.add(name, argument, true);
  }

  callWithoutRetry(name: string, argument?: unknown): Promise<unknown> {
    return this.connected() ? this.add(name, argument, false) : Promise.reject(cutOff());
  }

  /** Those who subscribe to the same share it. */
  subscribe(name: string): ServerSubscription {
    let subscription = this.subscriptions.get(name);
    if (!subscription) {
      subscription = { id: ++this.lastId, name, users: 0, ready: new ReactiveValue(false) };
      this.subscriptions.set(name, subscription);
      this.send({ t: "sub", id: subscription.id, name });
    }
    const shared = subscription;
    shared.users++;
    let stopped = false;
    return {
      ready: () => shared.ready.get(),
      stop: () => {
        if (stopped) return;
        stopped = true;
        if (--shared.users === 0) this.unsubscribe(shared);
      },
    };
  }

  /** `handler` is asked when the server has another client build: true reloads the page, false holds it until `retry`. */
  onNewVersion(handler: (retry: () => void) => boolean): void {
    this.versionHandler = handler;
  }

  private add(name: string, argument: unknown, resends: boolean): Promise<unknown> {
    return new Promise((resolve, reject) => {
      const id = ++this.lastId;
      const message: PageMessage = { t: "call", id, m: name, ...(argument !== undefined && { a: argument }) };
      const text = toDatedJson(message);
      // The server would cut the connection, and again with every resending.
      if (new TextEncoder().encode(text).length > mostBytesAMessage) return reject(tooLarge());
      this.calls.set(id, { text, resends, resolve, reject });
      this.sendText(text);
    });
  }

  private unsubscribe({ id, name }: OpenSubscription): void {
    this.subscriptions.delete(name);
    this.send({ t: "unsub", id });
    this.records.drop(id);
    this.arrived(id);
  }

  private open(): void {
    const Socket = this.options.WebSocket ?? WebSocket;
    this.state.set("connecting");
    let socket: WebSocket;
    try {
      socket = new Socket(this.options.address ?? pageServer());
    } catch (error) {
      Reports.exception(error);
      this.state.set("failed");
      return;
    }
    this.socket = socket;
    socket.onopen = () => this.greet();
    socket.onmessage = ({ data }) => this.receive(String(data));
    socket.onclose = ({ code }) => this.lost(code);
    this.listenForSilence();
  }

  private greet(): void {
    const token = this.token();
    if (this.greetedBefore) {
      const subscriptions = [...this.subscriptions.values()];
      const awaited = new Set([ownRecord, ...subscriptions.map(({ id }) => id)]);
      this.refill = { awaited, subscriptions, user: undefined };
      this.records.startRefill();
    }
    this.send({ t: "hello", v: dataProtocolVersion, client: this.client, ...(token && { token }) });
    for (const { id, name } of this.subscriptions.values()) this.send({ t: "sub", id, name });
    for (const { text } of this.calls.values()) this.sendText(text);
  }

  private send(message: PageMessage): void {
    this.sendText(toDatedJson(message));
  }

  private sendText(text: string): void {
    // What is not sent now goes out with the next greeting.
    if (this.socket?.readyState === 1) this.socket.send(text);
  }

  private receive(text: string): void {
    this.listenForSilence();
    const message = fromDatedJson(text) as ServerMessage;
    switch (message.t) {
      case "welcome":
        return this.welcome(message);
      case "docs":
        this.records.apply(message.d);
        if (message.user !== undefined) this.setUser(message.user);
        return;
      case "ready":
        if (this.refill) return this.arrived(message.id);
        for (const { id, ready } of this.subscriptions.values()) if (id === message.id) ready.set(true);
        return;
      case "done":
        return this.answer(message);
      case "build":
        return this.noteBuild(message.build);
      case "ping":
        return this.send({ t: "pong" });
    }
  }

  private welcome({ user, build, d }: Extract<ServerMessage, { t: "welcome" }>): void {
    this.retries = 0;
    this.greetedBefore = true;
    this.records.apply(d);
    this.setUser(user);
    if (this.refill) this.arrived(ownRecord);
    else this.state.set("connected");
    this.noteBuild(build);
  }

  /** While the records of the former connection still stand, so does its user. */
  private setUser(user: string | null): void {
    if (this.refill) this.refill.user = user;
    else this.onUser(user);
  }

  private arrived(id: number): void {
    if (!this.refill?.awaited.delete(id) || this.refill.awaited.size > 0) return;
    const { subscriptions, user } = this.refill;
    this.refill = null;
    this.records.endRefill();
    if (user !== undefined) this.onUser(user);
    for (const { ready } of subscriptions) ready.set(true);
    // Only now: before, changes would be sent for the former user.
    this.state.set("connected");
  }

  private answer({ id, r, e }: Extract<ServerMessage, { t: "done" }>): void {
    const call = this.calls.get(id);
    this.calls.delete(id);
    if (e) call?.reject(new MethodError(e.error, e.reason));
    else call?.resolve(r);
  }

  private lost(code: number): void {
    this.abandon();
    if (code === refusedCode) {
      Reports.message("The server refused the data connection", { level: "error" });
      this.state.set("failed");
      return;
    }
    this.state.set("waiting");
    const longest = Math.min(longestRetryMs, firstRetryMs * 2 ** this.retries++);
    // Spread, or all pages come back in the same moment after a restart of the server.
    this.retryTimer = setTimeout(() => this.open(), longest * (0.5 + Math.random() / 2));
  }

  private hurry(): void {
    if (this.state.get() === "waiting") this.reconnect();
  }

  /** Lets go of the socket, whether or not it ever says that it has closed. */
  private abandon(): void {
    const { socket } = this;
    clearTimeout(this.silenceTimer);
    this.socket = null;
    this.refill = null;
    if (socket) {
      socket.onopen = socket.onmessage = socket.onclose = null;
      socket.onerror = () => {};
      socket.close();
    }
    for (const [id, call] of this.calls) {
      if (call.resends) continue;
      this.calls.delete(id);
      call.reject(cutOff());
    }
  }

  private listenForSilence(): void {
    clearTimeout(this.silenceTimer);
    this.silenceTimer = setTimeout(() => this.lost(0), silenceLimitMs);
  }

  private noteBuild(build: string): void {
    this.build ??= settings.build || build;
    if (build !== this.build) this.switchVersion();
  }

  private readonly switchVersion = (): void => {
    if (this.versionHandler?.(this.switchVersion)) location.reload();
  };
}

function tooLarge(): MethodError {
  return new MethodError("bad-request", "This is too large to be sent.");
}

function cutOff(): MethodError {
  return new MethodError("invocation-failed", "The connection to the server was lost. Please try again.");
}

function pageServer(): string {
  return location.origin.replace(/^http/, "ws") + "/data";
}
