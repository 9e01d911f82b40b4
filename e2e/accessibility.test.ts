/*
 * Walks through the public pages, the library, the main menu and a song at each screen size, and
 * expects barriers to find nothing. All tests share one site, opened before the first and closed
 * after the last.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { barriers } from "./barriers";
import { openSite, sizes } from "./openSite";
import type { Site } from "./openSite";

let site: Site;
beforeAll(async () => void (site = await openSite()));
afterAll(() => site.close());

const publicPages = [
  "/",
  "/login",
  "/signup",
  "/forgot-password",
  "/reset-password/x",
  "/signup-finish",
  "/nowhere",
];

test.each(Object.keys(sizes) as (keyof typeof sizes)[])("no screen keeps anybody out (%s)", async (size) => {
  // Findings are gathered by screen and compared once at the end, so a failing run names each
  // screen that has some.
  const found: Record<string, string[]> = {};
  const look = async (page: Page, name: string) => {
    const list = await barriers(page);
    if (list.length > 0) found[name] = list;
  };
  const visitor = await site.visit("/", { size });
  for (const address of publicPages) {
    await visitor.goto(address);
    // The splash screen has to be gone first, or it would be examined along with the page.
    await visitor.waitForFunction(
      () => document.querySelector<HTMLElement>("#splashScreen")?.style.display === "none",
    );
    await look(visitor, address);
  }
  const page = await site.visit("/app", { size, user: site.server.addUser() });
  await page.getByRole("link", { name: "Cripple Creek" }).waitFor();
  await look(page, "library");
  await page.getByRole("button", { name: "Main menu" }).click();
  await look(page, "main menu");
  await page.keyboard.press("Escape");
  // The song link can be clicked only after the menu's dialog has left the page.
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await page.getByRole("link", { name: "Cripple Creek" }).click();
  // The button says "Play" only when the Conductor is ready, hence the long timeout.
  await page.getByRole("button", { name: "Play", exact: true }).waitFor({ timeout: 30_000 });
  await look(page, "song");
  expect(found).toEqual({});
});
