/*
 * Starts a test server with its songs loaded and a Chromium beside it, and hands out pages that
 * are prepared before their first script runs. Each visit gets a browser context of its own, so
 * visitors share no storage, but the errors of all pages gather in one list. The mail helpers wait
 * for what the server has sent. Whoever opens a site must close it, or the browser and the server
 * keep running.
 */
import path from "node:path";
import { chromium } from "playwright-core";
import type { Browser, BrowserContext, Page } from "playwright-core";
import { expect } from "vitest";
import { loadSongFiles } from "../server/content/loadSongFiles";
import { startTestServer } from "../server/testing/startTestServer";
import type { TestServer } from "../server/testing/startTestServer";
import type { TestOptions } from "../platform/testOptions";

export const sizes = {
  phone: { width: 390, height: 844 },
  tablet: { width: 820, height: 1180 },
  laptop: { width: 1440, height: 900 },
};

interface VisitOptions extends TestOptions {
  size?: keyof typeof sizes;
  /** Id of the user who is signed in on this device. */
  user?: string;
}

export interface Site {
  server: TestServer;
  browser: Browser;
  /** A new visitor with a browser profile of their own. */
  visit(path?: string, options?: VisitOptions): Promise<Page>;
  /** What pages have complained of since the last look. */
  complaints(): string[];
  close(): Promise<void>;
}

/**
 * A test that stops the server makes requests fail on purpose; the browser's messages about them
 * are no complaints.
 */
const ignored = /Failed to load resource|net::ERR_/;

/** The real server with the built client, and a real browser. */
export async function openSite(environment: Record<string, string> = {}): Promise<Site> {
  // The caller's settings come last and win over `TEST_NO_LIMITS`.
  const server = await startTestServer({ TEST_NO_LIMITS: "1", ...environment });
  loadSongFiles(server.services, path.join(server.services.folders.content, "songs"));
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium",
    args: [
      "--no-sandbox",
      "--disable-background-networking",
      "--autoplay-policy=no-user-gesture-required",
      "--mute-audio",
    ],
  });
  let complaints: string[] = [];
  const contexts: BrowserContext[] = [];
  return {
    server,
    browser,
    async visit(address = "/", { size = "laptop", user, ...options } = {}) {
      const context = await browser.newContext({ viewport: sizes[size], baseURL: server.address });
      contexts.push(context);
      context.setDefaultTimeout(10_000);
      // Init scripts run again at each page load, so `qmTest` is there after a reload too. The
      // options are copied into the page: what it changes in them has to be read there.
      await context.addInitScript((test) => Object.assign(globalThis, { qmTest: test }), {
        instant: true,
        ...options,
      });
      if (user) {
        const { store } = server.services;
        const signIn = { userId: user, token: store.change(() => store.signIns.add(user)) };
        await context.addInitScript((stored) => {
          // This also runs at each load; an entry that exists is left as it is, so one that the
          // page has written since isn't overwritten.
          if (!localStorage.getItem("qm-sign-in")) localStorage.setItem("qm-sign-in", stored);
        }, JSON.stringify(signIn));
      }
      const page = await context.newPage();
      // Listening starts before `goto`, so errors of the first load are heard as well.
      page.on("pageerror", (error) => complaints.push(error.message));
      page.on("console", (message) => {
        if (message.type() === "error" && !ignored.test(message.text())) complaints.push(message.text());
      });
      await page.goto(address);
      return page;
    },
    complaints() {
      // Reading empties the list: a second call returns just what came after the first.
      const heard = complaints;
      complaints = [];
      return heard;
    },
    async close() {
      // The pages go before the server, so none of them is left to miss it.
      for (const context of contexts) await context.close();
      await browser.close();
      await server.stop();
    },
  };
}

/** The code in the last mail to the address. */
export async function mailedCode(server: TestServer, email: string): Promise<string> {
  return (await lastMail(server, email, /\b\d{4}\b/))[0]!;
}

export async function lastMail(server: TestServer, email: string, pattern: RegExp): Promise<RegExpExecArray> {
  let found: RegExpExecArray | null = null;
  await expect
    .poll(() => {
      // The newest mail alone is tried. If it is an older one that doesn't match, the poll goes on
      // until the awaited mail arrives.
      const mail = server.mails.findLast(({ to }) => to === email);
      return (found = mail ? pattern.exec(`${mail.subject}\n${mail.text}`) : null);
    })
    .not.toBeNull();
  return found!;
}
