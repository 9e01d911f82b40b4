import type { Breadcrumb, BreadcrumbHint, ErrorEvent } from "@sentry/browser";
import { settings } from "../settings/settings";

type Level = "fatal" | "error" | "warning" | "info" | "debug";
type Extra = Record<string, unknown>;
type Client = typeof import("@sentry/browser");

export interface ReportUser extends Record<string, string | undefined> {
  id?: string;
  username?: string;
  email?: string;
}

export interface ReportOptions {
  release: string;
  environment: string;
  /** The site's own address that passes reports on. */
  tunnel: string;
  breadcrumbFilter?: (crumb: Breadcrumb, hint?: BreadcrumbHint) => Breadcrumb | null;
  reportFilter?: (event: ErrorEvent) => ErrorEvent | null;
}

const mostKept = 100;

/** What is said before the client is there; without a key nobody will ever ask for it. */
let waiting: ((client: Client) => void)[] = [];
let client: Client | undefined;
const saidOnce = new Set<string>();

/** Where every layer sends what it catches. Nothing here throws, and without a key nothing leaves the page. */
export const Reports = {
  exception(error: unknown, extra?: Extra): void {
    console.error(error, ...(extra ? [extra] : []));
    tell((to) => to.captureException(error, { extra }));
  },

  message(text: string, { level = "info", extra }: { level?: Level; extra?: Extra } = {}): void {
    const log = level === "error" || level === "fatal" ? console.error : console.warn;
    log(text, ...(extra ? [extra] : []));
    tell((to) => to.captureMessage(text, { level, extra }));
  },

  breadcrumb(crumb: {
    category: string;
    level?: Level;
    type?: string;
    message?: string;
    data?: Extra;
  }): void {
    tell((to) => to.addBreadcrumb(crumb));
  },

  /** Runs it the first time only: for what could repeat with every beat. */
  once(key: string, report: () => void): void {
    if (saidOnce.has(key)) return;
    saidOnce.add(key);
    report();
  },

  setTags(tags: Record<string, string | boolean>): void {
    tell((to) => to.setTags(tags));
  },

  /** Nothing clears the user. */
  setUser(user?: ReportUser): void {
    tell((to) => to.setUser(user ?? null));
  },

  /** Loads the reporting library, if there is a key for it. */
  start(options: ReportOptions): void {
    if (!settings.errorsKey) {
      waiting = [];
      return;
    }
    import("@sentry/browser").then((sentry) => begin(sentry, options)).catch(console.error);
  },
};

function begin(
  sentry: Client,
  { release, environment, tunnel, breadcrumbFilter, reportFilter }: ReportOptions,
): void {
  sentry.init({
    dsn: settings.errorsKey,
    tunnel,
    release,
    environment,
    transport: sentry.makeBrowserOfflineTransport(sentry.makeFetchTransport),
    transportOptions: { maxQueueSize: mostKept } as object,
    integrations: [sentry.replayIntegration()],
    replaysSessionSampleRate: 0,
    replaysOnErrorSampleRate: 1,
    beforeBreadcrumb: breadcrumbFilter,
    beforeSend: reportFilter,
  });
  client = sentry;
  for (const say of waiting.splice(0)) tell(say);
}

function tell(say: (client: Client) => void): void {
  try {
    if (client) say(client);
    else if (settings.errorsKey && waiting.length < mostKept) waiting.push(say);
  } catch (error) {
    console.error(error);
  }
}
