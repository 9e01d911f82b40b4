/*
 * Tries out the widgets on a page of the development server, with real pointer and key events in
 * Chromium. Most tests share one laptop-sized page, which is reloaded before each of them so that
 * no open window or changed order carries over. The test for barriers opens a page for each screen
 * size instead. Positions are compared as measured boxes, so the numbers depend on the viewports
 * in `sizes`.
 */
import { chromium } from "playwright-core";
import type { Browser, Locator, Page } from "playwright-core";
import { createServer } from "vite";
import type { ViteDevServer } from "vite";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { barriers } from "./barriers";
import { sizes } from "./openSite";

let server: ViteDevServer;
let browser: Browser;
let page: Page;

async function open(size: keyof typeof sizes): Promise<Page> {
  const context = await browser.newContext({ viewport: sizes[size] });
  await context.addInitScript(() => Object.assign(globalThis, { qmTest: { instant: true } }));
  // There is no server behind the page.
  await context.routeWebSocket("**/data", () => {});
  const opened = await context.newPage();
  // The port is chosen by the system, so the address can be read only after `listen`.
  await opened.goto(server.resolvedUrls!.local[0] + "dev/widgets");
  await opened.getByRole("heading", { name: "Widgets" }).waitFor({ timeout: 40_000 });
  return opened;
}

beforeAll(async () => {
  // The page stands only in development, so the built client doesn't have it.
  server = await createServer({ server: { port: 0, hmr: false }, logLevel: "error" });
  await server.listen();
  browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? "/usr/bin/chromium",
    args: ["--no-sandbox"],
  });
  page = await open("laptop");
});

afterAll(async () => {
  // If the preparation failed halfway, one of these may never have been set.
  await browser?.close();
  await server?.close();
});

beforeEach(async () => {
  await page.reload();
  await page.getByRole("heading", { name: "Widgets" }).waitFor();
});

/**
 * The box is null for an element that isn't visible, so callers wait for it first.
 */
const box = async (element: Locator) => (await element.boundingBox())!;

test.each(Object.keys(sizes) as (keyof typeof sizes)[])("the widgets keep nobody out (%s)", async (size) => {
  const own = await open(size);
  expect(await barriers(own)).toEqual([]);
  await own.getByRole("button", { name: "Settings", exact: true }).click();
  await own.getByRole("button", { name: "Open", exact: true }).click();
  // A second look, now that the settings and the floating window have been opened.
  expect(await barriers(own)).toEqual([]);
  const isTooWide = await own.evaluate(() => {
    const { scrollWidth, clientWidth } = document.documentElement;
    return scrollWidth > clientWidth;
  });
  expect(isTooWide).toBe(false);
  // Closing the context closes its page too; the shared one is untouched.
  await own.context().close();
});

/** Where the pointer goes, as parts of the handle's way from where it stands at first. */
test.each([
  ["With captions", [], [false]],
  ["With captions", [-0.25], []],
  ["With captions", [-0.4], [false]],
  ["With captions", [-0.9, -0.2], []],
  // A hand that only presses trembles.
  ["Undecided", [0.05], [true]],
  ["On or off", [-0.4], []],
  ["Undecided", [0.15], [true]],
  ["Undecided", [-0.15], [false]],
  ["On or off", [-0.7, -0.2, -0.7], [false, true, false]],
])("the switch %s, dragged by %s", async (name, way, expected) => {
  const input = page.getByRole("switch", { name });
  // The handle refers to an array that stays in the page, so changes made after this line are in
  // it when it is read at the end.
  const heard = await input.evaluateHandle((element: HTMLInputElement) => {
    const changes: boolean[] = [];
    document.addEventListener("change", () => changes.push(element.checked));
    return changes;
  });
  const label = page.locator(".ToggleSwitch", { has: input });
  const handle = await box(label.locator(".ToggleSwitch__handle"));
  const { width } = await box(label.locator(".ToggleSwitch__handleContainer"));
  const [x, y] = [handle.x + handle.width / 2, handle.y + handle.height / 2];
  await page.mouse.move(x, y);
  await page.mouse.down();
  // Each part is measured from the starting point, not from the last stop. With a container 40
  // pixels wide, -0.9 and then -0.2 go 36 pixels to the left and come back to 8. `steps` sends
  // moves in between, as a hand would.
  for (const part of way) await page.mouse.move(x + part * width, y, { steps: 4 });
  await page.mouse.up();
  // An empty list means that the drag ended without a change being announced.
  expect(await heard.jsonValue()).toEqual(expected);
  // The state must agree with the last change that was heard.
  if (expected.length > 0) expect(await input.isChecked()).toBe(expected.at(-1));
});

test("a floating window is moved and widened, and comes back where it was", async () => {
  await page.getByRole("button", { name: "Open", exact: true }).click();
  const element = page.getByRole("region", { name: "Help window" });
  const first = await box(element);
  const drag = async (target: Locator, by: [number, number]) => {
    const { x, y, width, height } = await box(target);
    await page.mouse.move(x + width / 2, y + height / 2);
    await page.mouse.down();
    await page.mouse.move(x + width / 2 + by[0], y + height / 2 + by[1], { steps: 3 });
    await page.mouse.up();
  };
  // Far more than the screen has room for: the window must stop 70 pixels above the lower edge, at
  // 900 - 70 = 830.
  await drag(element.getByRole("heading"), [-200, 5000]);
  const moved = await box(element);
  expect([moved.x, moved.y]).toEqual([first.x - 200, sizes.laptop.height - 70]);
  // Brought up again, so that the edge to be dragged next is within reach.
  await drag(element.getByRole("heading"), [0, -300]);
  await drag(element.locator(".floatingWindow-resize.left"), [500, 0]);
  const narrowed = await box(element);
  // Dragging the left edge to the right narrows the window, but not below 320 pixels, and the
  // right edge stays where it was.
  expect([narrowed.width, narrowed.x + narrowed.width]).toEqual([320, moved.x + moved.width]);
  await element.getByRole("button", { name: "Close Help window" }).click();
  await element.waitFor({ state: "detached" });
  // There is no click here: Enter opens the window again because closing it has given the focus
  // back to the button.
  await page.keyboard.press("Enter");
  await expect.poll(() => element.isVisible()).toBe(true);
  expect(await box(element)).toEqual(first);
});

test("a row that is dragged elsewhere stays there, and can be dragged again", async () => {
  const rows = page.getByRole("list", { name: "Songs" }).getByRole("listitem");
  const drag = async (from: number, to: number) => {
    // `nth` is looked up afresh at each drag, so the numbers mean the places at that moment, not
    // certain songs.
    await rows.nth(from).locator(".row-handle").dragTo(rows.nth(to), { steps: 5 });
  };
  await drag(0, 1);
  await expect.poll(() => rows.allTextContents()).toEqual(["Red Haired Boy", "Salt Creek", "Old Joe Clark"]);
  // The last row goes to the middle, which also shows that the handles still work after the first
  // move.
  await drag(2, 1);
  await expect.poll(() => rows.allTextContents()).toEqual(["Red Haired Boy", "Old Joe Clark", "Salt Creek"]);
});

test("a stacked dialog steps back by Escape, and leaves at the first screen", async () => {
  const opener = page.getByRole("button", { name: "MultiPanelModal" });
  await opener.click();
  const dialog = page.getByRole("dialog", { name: "Band Settings" });
  // Measured before and after going deeper: the dialog has to grow with its content and still end
  // within the screen.
  const flat = await box(dialog.locator(".modal-content"));
  await dialog.getByRole("button", { name: "Mandolin" }).click();
  await dialog.getByText("Setting 21").waitFor();
  const deep = await box(dialog.locator(".modal-content"));
  expect(deep.height).toBeGreaterThan(flat.height);
  expect(deep.y + deep.height).toBeLessThanOrEqual(sizes.laptop.height);
  // The key belongs to the question that lies over it.
  await dialog.getByRole("button", { name: "Remove" }).click();
  const question = page.getByRole("dialog", { name: "Remove the instrument?" });
  await question.waitFor();
  // The first Escape answers the question and leaves the panel below it open.
  await page.keyboard.press("Escape");
  await question.waitFor({ state: "detached" });
  // With Shift the key must do nothing, so the panel is still there.
  await page.keyboard.press("Shift+Escape");
  expect(await dialog.getByText("Setting 21").isVisible()).toBe(true);
  // Now Escape goes from the panel back to the list of instruments, and the next one closes the
  // dialog.
  await page.keyboard.press("Escape");
  await dialog.getByRole("button", { name: "Guitar" }).waitFor();
  await page.keyboard.press("Escape");
  await dialog.waitFor({ state: "detached" });
  // Whoever works by keyboard goes on from the button that opened the dialog.
  expect(await opener.evaluate((element) => element === document.activeElement)).toBe(true);
});
