/*
 * Keeps the open page connections and brings to them what changes around them. A store change
 * first ends the touched sign-ins and then goes through the feed. Two timers cover what no such
 * change tells: a moved foreign version, a new client build, pings to the pages and publications
 * that depend on time. `stopping` is shared by `add` and `stop`, so no connection joins once the
 * shutdown has begun.
 */
import { setTimeout as wait } from "node:timers/promises";
import type { WebSocket } from "ws";
import { Feed } from "../feed/Feed";
import type { Publication } from "../feed/Publication";
import { publications } from "../feed/publications";
import type { Services } from "../Services";
import { CallRunner } from "./CallRunner";
import { closeCodes, Connection, type ConnectionOwner } from "./Connection";

const minute = 60_000;
/**
 * Bounds only the wait in `stop`; a call that takes longer loses its page before it can answer.
 */
const longestCallMs = 10_000;

/** All open pages, and what has to be done for them from time to time. */
export class Connections implements ConnectionOwner {
  readonly feed: Feed;
  readonly calls: CallRunner;
  private readonly open = new Set<Connection>();
  /**
   * Holds the latest greeted connection of each client id. One that has not greeted yet is in
   * `open` alone.
   */
  private readonly byClient = new Map<string, Connection>();
  private readonly timers: NodeJS.Timeout[];
  private foreignVersion: number;
  private announcedBuild: string;
  private stopping = false;

  constructor(
    readonly services: Services,
    readonly build: () => string,
  ) {
    const { store } = services;
    this.feed = new Feed(store, publications);
    this.calls = new CallRunner(services);
    this.foreignVersion = store.foreignVersion();
    this.announcedBuild = build();
    store.onChange((touched) => {
      // What was written stays written, whatever happens while it is told.
      this.attempt(() => {
        // Pages of ended sign-ins are emptied by one message, before the changes reach them one by one.
        const ended = touched.get("signIns");
        if (ended) this.endSignIns((hash) => ended.has(hash));
        this.feed.follow(touched);
      });
    });
    this.timers = [
      setInterval(() => this.attempt(() => this.everySecond()), 1000),
      setInterval(() => this.attempt(() => this.everyMinute()), minute),
    ];
  }

  add(socket: WebSocket, source: string): void {
    if (this.stopping) return socket.close(closeCodes.stopping);
    this.open.add(new Connection(socket, source, this));
  }

  greeted(connection: Connection): void {
    this.byClient.get(connection.client)?.close(closeCodes.replaced, "The page has connected again");
    this.byClient.set(connection.client, connection);
  }

  closed(connection: Connection): void {
    this.open.delete(connection);
    // A replaced connection can report its end after its successor has greeted. Without the
    // comparison it would remove the successor's entry.
    if (this.byClient.get(connection.client) === connection) this.byClient.delete(connection.client);
  }

  /** Lets running calls end, then closes all. */
  async stop(): Promise<void> {
    this.stopping = true;
    this.timers.forEach(clearInterval);
    for (const connection of [...this.open]) connection.refuseCalls();
    // With `ref: false` the timer does not keep the process alive when the calls end first.
    await Promise.race([this.calls.settled(), wait(longestCallMs, undefined, { ref: false })]);
    // The last answers go out in this turn.
    await wait(0);
    // Goes through a copy, because `closed` takes connections out of the set.
    for (const connection of [...this.open]) connection.close(closeCodes.stopping, "The server stops");
  }

  private everySecond(): void {
    for (const connection of this.open) connection.keepAlive();
    const version = this.services.store.foreignVersion();
    if (version !== this.foreignVersion) {
      // Nothing tells which records a foreign write touched, so each sign-in is asked for and the
      // feed is refreshed without a filter.
      this.foreignVersion = version;
      this.endSignIns();
      this.refresh();
    }
    const build = this.build();
    if (build !== this.announcedBuild) {
      this.announcedBuild = build;
      for (const connection of this.open) connection.send({ t: "build", build });
    }
  }

  private everyMinute(): void {
    this.endSignIns();
    this.calls.forgetOldSecrets();
    this.refresh((publication) => publication.timed === true);
  }

  private refresh(which?: (publication: Publication) => boolean): void {
    // The promise outlives the `try` in `attempt`, so a rejection has to be caught here.
    this.feed.refresh(which).catch((error) => this.services.log.error("unexpected error", error));
  }

  /**
   * A throw in a timer callback would otherwise end the process.
   */
  private attempt(work: () => void): void {
    try {
      work();
    } catch (error) {
      this.services.log.error("unexpected error", error);
    }
  }

  private endSignIns(ended = (hash: string) => !this.services.store.signIns.alive(hash)): void {
    for (const connection of this.open)
      if (connection.signIn && ended(connection.signIn.hash)) connection.changeSignIn(null);
  }
}
