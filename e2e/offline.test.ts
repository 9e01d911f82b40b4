/*
 * Installs the application by a visit, stops the server and opens it again, so that what appears
 * must come from the device. Then the server returns, the service worker is told to destroy
 * itself, and the caches must become empty. The order matters: the worker has to control the page
 * before the server goes.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { openSite } from "./openSite";
import type { Site } from "./openSite";

let site: Site;
beforeAll(async () => void (site = await openSite()));
afterAll(() => site.close());

test("an installed application opens without a connection, sounds included, until it is told to forget", async () => {
  const page = await site.visit("/app?pwa=1", { user: site.server.addUser() });
  // The first installation takes over the open page, which then starts afresh.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null, undefined, {
    timeout: 30_000,
  });
  await page.getByRole("link", { name: "Cripple Creek" }).waitFor();

  await site.server.goOffline();
  // This song was not opened before; a full page load has to succeed for an address the worker
  // hasn't seen.
  await page.goto("/app/songs/aaaaaaaaaaaaaaaaa");
  await page.goto("/app");
  await page.getByRole("button", { name: "Main menu" }).click();
  await page.getByText("Ada Lark").waitFor();
  const sounds = await page.evaluate(async () => {
    const response = await fetch("/audio/click_2024-06_mp3.audiopkg");
    return (await response.arrayBuffer()).byteLength;
  });
  // The size tells real sound data from a short fallback answer.
  expect(sounds).toBeGreaterThan(10_000);

  await site.server.restart();
  await page.evaluate(() => navigator.serviceWorker.controller!.postMessage("selfDestruct"));
  // The page may start afresh during the poll, which makes `evaluate` fail; -1 stands for that and
  // lets the poll go on.
  await expect
    .poll(() => page.evaluate(async () => (await caches.keys()).length).catch(() => -1), { timeout: 20_000 })
    .toBe(0);
  await page.getByRole("link", { name: "Cripple Creek" }).waitFor({ timeout: 20_000 });
});
