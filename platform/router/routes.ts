export type Params = Record<string, string>;

export interface RouteMatch {
  /** Without query. */
  path: string;
  name: string | undefined;
  params: Params;
  query: Params;
  route: Route;
}

export interface EnterContext {
  route: RouteMatch;
  /** Goes elsewhere in place of this entry. */
  redirect(address: string): void;
  /** The address stays, and nothing more runs. */
  stop(): void;
}

export type EnterTrigger = (context: EnterContext) => void;

export interface Route {
  /** With ":name" for parameters, or "*". */
  path: string;
  name?: string;
  title?: string;
  description?: string;
  noindex?: true;
  /** Name of the page-view event. */
  enterEvent?: string | ((params: Params, query: Params) => string);
  enter?: readonly EnterTrigger[];
  /** Publications held while the route is current. */
  subscriptions?: readonly string[];
  action?(params: Params, query: Params): void;
}

interface Pattern {
  route: Route;
  expression: RegExp;
  names: string[];
}

/** Finds routes by address, and addresses by name. The first match wins. */
export class RouteTable {
  private patterns: Pattern[] = [];

  add(routes: readonly Route[]): void {
    this.patterns.push(...routes.map(compile));
  }

  match(address: string): RouteMatch | undefined {
    const { pathname, searchParams } = new URL(address, "http://site");
    const path = pathname.length > 1 ? pathname.replace(/\/+$/, "") || "/" : pathname;
    for (const { route, expression, names } of this.patterns) {
      const found = expression.exec(path);
      if (!found) continue;
      const params = Object.fromEntries(names.map((name, i) => [name, decode(found[i + 1]!)]));
      return { path, name: route.name, params, query: Object.fromEntries(searchParams), route };
    }
    return undefined;
  }

  /** The path of a named route; a path is taken as it is. */
  pathFor(nameOrPath: string, params: Params = {}, query: Params = {}): string {
    if (nameOrPath.startsWith("/")) return withQuery(nameOrPath, query);
    const route = this.patterns.find((pattern) => pattern.route.name === nameOrPath)?.route;
    if (!route) throw new Error("Unknown route: " + nameOrPath);
    return withQuery(fillPath(route.path, params), query);
  }
}

export function fillPath(pattern: string, params: Params): string {
  return pattern.replace(/:(\w+)/g, (_, name: string) => encodeURIComponent(params[name] ?? ""));
}

export function withQuery(path: string, query: Params): string {
  const search = new URLSearchParams(query).toString();
  return path + (search && (path.includes("?") ? "&" : "?") + search);
}

function compile(route: Route): Pattern {
  const names: string[] = [];
  const source = route.path
    .replace(/[.+?^${}()|[\]\\]/g, "\\$&")
    .replace(/\*/g, ".*")
    .replace(/:(\w+)/g, (_, name: string) => {
      names.push(name);
      return "([^/]+)";
    });
  return { route, expression: new RegExp(`^${source}$`), names };
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
