/*
 * Walks through the application by the browser's own means and checks which screen and which path
 * come out. The first test runs on one page from start to end, so each step starts from the
 * history the steps before have left. The second takes the server away under the sign-in form and
 * brings it back. Both use the one site that is opened before the tests.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { openSite } from "./openSite";
import type { Site } from "./openSite";

let site: Site;
beforeAll(async () => void (site = await openSite()));
afterAll(() => site.close());

test("Back, Forward, reload and a typed address land where one expects", async () => {
  // `instant: false` overrides what `visit` sets by default; the quick Back and Forward further
  // down needs screens that take time to move.
  const page = await site.visit("/app", { user: site.server.addUser(), size: "phone", instant: false });
  const path = () => new URL(page.url()).pathname;
  const link = page.getByRole("link", { name: "Wildwood Flower" });
  await link.scrollIntoViewIfNeeded();
  const list = page.locator(".indexPage-songs");
  const place = await list.evaluate((element) => element.scrollTop);
  // At the top of the list, the later comparison would hold even if the position were lost.
  expect(place).toBeGreaterThan(500);
  await link.click();
  const title = page.getByRole("heading", { name: "Wildwood Flower" });
  await title.waitFor();
  await expect.poll(() => page.title()).toBe("Wildwood Flower • Quaver Mill");
  const song = path();

  await page.goBack();
  await link.waitFor();
  await title.waitFor({ state: "hidden" });
  // The library is as it was left.
  expect(await list.evaluate((element) => element.scrollTop)).toBe(place);
  await page.goForward();
  await title.waitFor();
  await page.reload();
  await title.waitFor();
  expect(path()).toBe(song);

  // Going back while the screens still move must not hide the one that is shown.
  await page.goBack();
  await page.waitForTimeout(60);
  await page.goForward();
  await page.waitForTimeout(600);
  // `isVisible` answers at once, without waiting, so the title must still be there after the 600
  // ms.
  expect(await title.isVisible()).toBe(true);

  // The user is signed in, so the login page leads on to the library.
  await page.goto("/login");
  await link.waitFor();
  expect(path()).toBe("/app");
  // These decode to `<br>` and `</a>`, markup that may cling to a copied link. The slash in the
  // second one adds a path segment, and the song must be found all the same.
  for (const markup of ["%3Cbr%3E", "%3C/a%3E"]) {
    await page.goto(song + markup);
    await title.waitFor();
    expect(path()).toBe(song);
  }
  for (const unknown of ["/nowhere", "/app/songs/aaaaaaaaaaaaaaaaa"]) {
    await page.goto(unknown);
    await page.getByRole("heading", { name: "404" }).waitFor();
  }
  await page.getByRole("link", { name: "Go to the song index" }).click();
  await link.waitFor();
  expect(site.complaints()).toEqual([]);
});

test("without a connection the sign-in says so, and keeps what was typed", async () => {
  const page = await site.visit("/login", { size: "phone" });
  await page.getByLabel("Email").fill("ada@example.org");
  await site.server.goOffline();
  await page.getByText("Can't reach the server. Is your internet working?").waitFor({ timeout: 30_000 });
  await site.server.restart();
  // The address isn't typed again, so the message that names it shows that the field has kept it.
  await page.getByRole("button", { name: "Next" }).click({ timeout: 40_000 });
  await page.getByText("Couldn’t find an account under ada@example.org").waitFor();
});
