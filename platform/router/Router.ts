import { connection } from "../connection";
import type { ServerSubscription } from "../connection";
import { afterFlush, ReactiveMap, ReactiveValue } from "../reactive";
import { settings } from "../settings";
import { fillPath, RouteTable, withQuery } from "./routes";
import type { EnterTrigger, Params, Route, RouteMatch } from "./routes";

export interface GoOptions {
  /** Takes the place of the present history entry. */
  replace?: boolean;
  /** Changes the address and what is read from it, without triggers and action. */
  quiet?: boolean;
}

/** False refuses the change. */
export type ExitTrigger = (from: RouteMatch, to: RouteMatch) => boolean | void;

interface HistoryState {
  /** Place in the history, to step back from a refused change. */
  index?: number;
}

/**
 * The page's address as state: what is read from it is reactive, and a change runs through exit triggers,
 * enter triggers and the route's action before `go` returns.
 */
export class Router {
  private readonly table = new RouteTable();
  private readonly exits: ExitTrigger[] = [];
  private readonly enters: EnterTrigger[] = [];
  private readonly name = new ReactiveValue<string | undefined>(undefined);
  private readonly pathValue = new ReactiveValue("");
  private readonly order = new ReactiveValue(-1);
  private readonly params = new ReactiveMap<string, string>();
  private readonly queries = new ReactiveMap<string, string>();
  private now: RouteMatch | null = null;
  private before: RouteMatch | null = null;
  /** Grows with every change, so that one that was overtaken ends. */
  private changes = 0;
  private index = 0;
  private steppingBack = false;
  private held: ServerSubscription[] = [];
  private readonly seen: Route[] = [];

  defineRoutes(routes: readonly Route[]): void {
    this.table.add(routes);
  }

  onExit(trigger: ExitTrigger): void {
    this.exits.push(trigger);
  }

  onEnter(trigger: EnterTrigger): void {
    this.enters.push(trigger);
  }

  /** Runs the first route, and follows the browser's Back and Forward and the links of the page. */
  start(): void {
    this.index = indexOfEntry() ?? 0;
    history.replaceState({ ...history.state, index: this.index }, "");
    window.addEventListener("popstate", () => this.followBrowser());
    document.addEventListener("click", (event) => this.followLink(event));
    this.enter(this.match(addressOfPage()), { replace: true });
  }

  go(nameOrPath: string, params: Params = {}, query: Params = {}, options: GoOptions = {}): void {
    const address = this.table.pathFor(nameOrPath, params, query);
    if (address === addressOfPage() && this.now) return;
    this.change(address, options);
  }

  /** Merged into the present query; null removes. A new history entry unless `replace`. */
  setQuery(changes: Record<string, string | null>, options: GoOptions = {}): void {
    const query = { ...this.now?.query } as Record<string, string | null>;
    this.go(this.now?.path ?? "/", {}, present({ ...query, ...changes }), options);
  }

  setParams(changes: Params, options: GoOptions = {}): void {
    if (!this.now) return;
    const { route, params, query } = this.now;
    this.go(fillPath(route.path, { ...params, ...changes }), {}, query, options);
  }

  routeName(): string | undefined {
    return this.name.get();
  }

  /** Without query. */
  path(): string {
    return this.pathValue.get();
  }

  param(name: string): string | undefined {
    return this.params.get(name);
  }

  query(name: string): string | undefined {
    return this.queries.get(name);
  }

  routeOption<Name extends keyof Route>(name: Name): Route[Name] | undefined {
    return this.seen[this.order.get()]?.[name];
  }

  current(): RouteMatch | null {
    return this.now;
  }

  previous(): RouteMatch | null {
    return this.before;
  }

  pathFor(name: string, params?: Params, query?: Params): string {
    return this.table.pathFor(name, params, query);
  }

  /** For others: the page's own address is wrong in app shells. */
  absoluteUrl(name: string, params?: Params, query?: Params): string {
    return (settings.mainSite || location.origin) + this.pathFor(name, params, query);
  }

  back(): void {
    history.back();
  }

  private match(address: string): RouteMatch {
    const found = this.table.match(address);
    if (!found) throw new Error("No route for " + address);
    return found;
  }

  private change(address: string, options: GoOptions): void {
    const to = this.match(address);
    if (!options.quiet && !this.leave(to)) return;
    const state: HistoryState = { index: options.replace ? this.index : ++this.index };
    if (options.replace) history.replaceState(state, "", address);
    else history.pushState(state, "", address);
    this.enter(to, options);
    if (options.quiet) return;
    const anchor = new URL(address, location.href).hash.slice(1);
    if (to.path !== this.before?.path || anchor) afterFlush(() => scrollTo(anchor));
  }

  /** False when an exit trigger refuses, or has itself gone elsewhere. Nothing has moved yet. */
  private leave(to: RouteMatch): boolean {
    const from = this.now;
    if (!from || from.path === to.path) return true;
    const change = ++this.changes;
    return this.exits.every((trigger) => trigger(from, to) !== false && change === this.changes);
  }

  private enter(to: RouteMatch, { quiet }: GoOptions): void {
    const change = ++this.changes;
    this.before = this.now;
    this.now = to;
    this.publish(to);
    if (quiet) return;
    const isOvertaken = () => change !== this.changes;
    const context = {
      route: to,
      redirect: (address: string) => this.change(address, { replace: true }),
      stop: () => void this.changes++,
    };
    for (const trigger of [...this.enters, ...(to.route.enter ?? [])]) {
      trigger(context);
      if (isOvertaken()) return;
    }
    this.hold(to.route.subscriptions ?? []);
    to.route.action?.(to.params, to.query);
  }

  private publish({ path, name, params, query, route }: RouteMatch): void {
    if (!this.seen.includes(route)) this.seen.push(route);
    this.order.set(this.seen.indexOf(route));
    this.name.set(name);
    this.pathValue.set(path);
    replaceAll(this.params, this.before?.params, params);
    replaceAll(this.queries, this.before?.query, query);
  }

  private hold(names: readonly string[]): void {
    const former = this.held;
    this.held = names.map((name) => connection.subscribe(name));
    for (const subscription of former) subscription.stop();
  }

  private followBrowser(): void {
    if (this.steppingBack) {
      this.steppingBack = false;
      return;
    }
    const to = this.match(addressOfPage());
    const from = this.index;
    const index = indexOfEntry();
    // An entry that isn't ours was just added by a link to a place within the page.
    if (index === undefined) return history.replaceState({ index: ++this.index }, "");
    this.index = index;
    const { now } = this;
    if (now?.path === to.path && withQuery("", now.query) === withQuery("", to.query)) return;
    const changes = this.changes;
    if (this.leave(to)) return this.enter(to, {});
    const hasGoneElsewhere = this.changes > changes + 1;
    if (hasGoneElsewhere || from === this.index) return;
    this.steppingBack = true;
    history.go(from - this.index);
    this.index = from;
  }

  private followLink(event: MouseEvent): void {
    const isPlain =
      event.button === 0 && !event.metaKey && !event.ctrlKey && !event.shiftKey && !event.altKey;
    if (!isPlain || event.defaultPrevented || !(event.target instanceof Element)) return;
    const link = event.target.closest<HTMLAnchorElement>("a[href]");
    if (!link || link.target || link.hasAttribute("download") || link.origin !== location.origin) return;
    if (link.getAttribute("href")!.startsWith("#")) return;
    const address = link.pathname + link.search + link.hash;
    const found = this.table.match(address);
    if (!found || found.route.path === "*") return;
    event.preventDefault();
    this.go(address);
  }
}

function indexOfEntry(): number | undefined {
  return (history.state as HistoryState | null)?.index;
}

function addressOfPage(): string {
  return location.pathname + location.search + location.hash;
}

function present(query: Record<string, string | null>): Params {
  return Object.fromEntries(
    Object.entries(query).filter((entry): entry is [string, string] => entry[1] !== null),
  );
}

/** Each name wakes its readers only when its own value is another. */
function replaceAll(map: ReactiveMap<string, string>, before: Params = {}, next: Params): void {
  for (const name of Object.keys(before)) if (!Object.hasOwn(next, name)) map.delete(name);
  for (const [name, value] of Object.entries(next)) if (before[name] !== value) map.set(name, value);
}

function scrollTo(anchor: string): void {
  const target = anchor && document.getElementById(anchor);
  if (target) target.scrollIntoView();
  else window.scrollTo(0, 0);
}
