/*
 * Turns environment variables and an optional settings.json in the data folder into one `Settings`
 * value. Each variable is trimmed and has a fallback; the root address is derived from the port
 * unless it is given. What pages are told is built in layers: defaults, then the environment, then
 * the file. A bad port or a faulty file throws, so the server does not start with it.
 */
import { existsSync, readFileSync } from "node:fs";
import path from "node:path";
import { defaultClientSettings, type ClientSettings } from "../types/ClientSettings";

export interface Settings {
  port: number;
  host: string;
  rootUrl: string;
  dataFolder: string;
  /** Take the source of a request from the proxy's header. */
  trustProxy: boolean;
  smtpUrl: string;
  supportEmail: string;
  forumKey: string;
  musicLinksUrl: string;
  analyticsUrl: string;
  errorsUrl: string;
  demo: boolean;
  /** Hosts that the fetch guard lets through although they are private. */
  testFetchHosts: string[];
  testNoLimits: boolean;
  /** Vite serves the page; its address is `rootUrl`. */
  development: boolean;
  client: ClientSettings;
}

type Environment = Record<string, string | undefined>;

/** The one place that reads settings; every one of them may be absent. */
export function readSettings(environment: Environment = process.env): Settings {
  // `||` makes a blank variable count as absent, so PORT=" " gives 3000.
  const text = (name: string, otherwise = "") => environment[name]?.trim() || otherwise;
  // Any text other than these five turns a flag on, in capitals or not: "Off" is off, "1" and
  // "yes" are on.
  const flag = (name: string) => !["", "0", "off", "false", "no"].includes(text(name).toLowerCase());

  const port = Number(text("PORT", "3000"));
  // Text such as "http" becomes NaN and fails as no integer. Port 0 is allowed and lets the system
  // choose a free one.
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new Error(`PORT is no port: ${text("PORT")}`);
  const host = text("HOST", "localhost");
  // Links are made by adding "/verify-email/…" and the like, so a slash kept at the end would be
  // doubled.
  const rootUrl = text("ROOT_URL", `http://localhost:${port}`).replace(/\/+$/, "");
  const dataFolder = path.resolve(text("DATA_DIR", "data"));
  const supportEmail = text("SUPPORT_EMAIL", defaultClientSettings.supportEmailAddress);
  const testing = host === "localhost";

  return {
    port,
    host,
    rootUrl,
    dataFolder,
    trustProxy: flag("TRUST_PROXY"),
    smtpUrl: text("SMTP_URL"),
    supportEmail,
    forumKey: text("FORUM_KEY"),
    musicLinksUrl: text("MUSIC_LINKS_URL"),
    analyticsUrl: text("ANALYTICS_URL"),
    errorsUrl: text("ERRORS_URL"),
    demo: flag("DEMO"),
    testFetchHosts: testing
      ? text("TEST_FETCH_HOSTS")
          .split(/[\s,]+/)
          .filter(Boolean)
      : [],
    testNoLimits: testing && flag("TEST_NO_LIMITS"),
    development: flag("QM_DEVELOPMENT"),
    client: {
      ...defaultClientSettings,
      analyticsKey: text("ANALYTICS_KEY"),
      errorsKey: text("ERRORS_KEY"),
      supportEmailAddress: supportEmail,
      mainSite: rootUrl,
      ...readClientSettings(path.join(dataFolder, "settings.json")),
    },
  };
}

/**
 * Its result is spread last by the caller, so the file wins over the environment for what pages
 * are told. A support address set there does not change `supportEmail`, which the server itself
 * uses.
 */
function readClientSettings(file: string): Partial<ClientSettings> {
  // The file is optional, and without it the values from the environment and the defaults stand.
  if (!existsSync(file)) return {};
  let values: unknown;
  try {
    values = JSON.parse(readFileSync(file, "utf8"));
  } catch (error) {
    throw new Error(`${file} is no valid JSON: ${(error as Error).message}`);
  }
  // `typeof null` is "object" as well, hence the second test.
  if (typeof values !== "object" || values === null) throw new Error(`${file} must hold a record`);
  // A misspelt name would otherwise have no effect and go unnoticed.
  const unknown = Object.keys(values).filter((name) => !(name in defaultClientSettings));
  if (unknown.length > 0) throw new Error(`${file}: unknown settings ${unknown.join(", ")}`);
  return values;
}
