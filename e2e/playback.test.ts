import { afterAll, beforeAll, expect, test } from "vitest";
import { openSite } from "./openSite";
import type { Site } from "./openSite";

let site: Site;
beforeAll(async () => void (site = await openSite()));
afterAll(() => site.close());

test("a song opens, plays, follows its chart and stops", async () => {
  const page = await site.visit("/app", { user: site.server.addUser() });
  await page.getByRole("link", { name: "Cripple Creek" }).click();
  const play = page.getByRole("button", { name: "Play", exact: true });
  await play.click({ timeout: 30_000 });
  const playing = page.locator(".ChartCell.playing");
  await playing.waitFor();
  const seen = new Set<string>();
  await expect
    .poll(
      async () => {
        seen.add(String(await playing.evaluate((cell) => [...cell.parentElement!.children].indexOf(cell))));
        return seen.size;
      },
      { timeout: 20_000 },
    )
    .toBeGreaterThan(3);
  await page.getByRole("button", { name: "Stop" }).click();
  await playing.waitFor({ state: "detached" });
  expect(site.complaints()).toEqual([]);
});
