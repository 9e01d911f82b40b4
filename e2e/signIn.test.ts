/*
 * Goes through the ways into an account: sign-up with a mailed code, a password set by a mailed
 * link, and a desktop shell that is signed in by way of a browser. The codes and links are read
 * from the mails that the test server has kept. The tests share one server, so each needs
 * addresses of its own; the first makes them from the screen size. Within a test every step builds
 * on the account and the screen that the one before has left.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { lastMail, mailedCode, openSite, sizes } from "./openSite";
import type { Site } from "./openSite";

let site: Site;
beforeAll(async () => void (site = await openSite()));
afterAll(() => site.close());

test.each(["phone", "laptop"] as (keyof typeof sizes)[])(
  "from the landing page into the application, out, and back with a password (%s)",
  async (size) => {
    const { server } = site;
    const email = `${size}@example.org`;
    const page = await site.visit("/", { size });
    await page.getByRole("link", { name: "Sign Up" }).click();
    // The spaces must be dropped on the way: the mail is looked up under the bare address.
    await page.getByLabel("Email").fill(` ${email} `);
    await page.keyboard.press("Enter");
    await page.getByLabel("Login code").waitFor();

    const code = await mailedCode(server, email);
    // Whatever the code is, this one differs from it.
    await page.getByLabel("Login code").fill(code === "1111" ? "2222" : "1111");
    await page.getByText("That code isn’t right or has expired.").waitFor();
    await page.getByRole("button", { name: "OK" }).click();
    await page.getByLabel("Login code").fill(code);

    await page.getByLabel("First name").fill("Ada");
    await page.keyboard.press("Enter");
    // Typed without choosing a field, so Enter must have moved the focus on to the last name.
    await page.keyboard.type("Lark");
    await page.keyboard.press("Enter");
    await page.getByText("Thanks for signing up!").waitFor();
    // The button has the focus.
    await page.keyboard.press("Enter");
    await page.getByRole("link", { name: "Cripple Creek" }).waitFor();

    // The sign-in has to outlast a fresh start of the page.
    await page.reload();
    await page.getByRole("button", { name: "Main menu" }).click();
    await page.getByText(email).waitFor();
    await page.getByRole("button", { name: "Log Out" }).click();
    await page.getByText("You are now logged out. Come back soon!").waitFor();
    expect(new URL(page.url()).pathname).toBe("/");

    await page.goto("/forgot-password");
    await page.getByLabel("Email address").fill(email);
    await page.keyboard.press("Enter");
    await page.getByText("Check your inbox...").waitFor();
    // The pattern leaves out the host, so the link is a path, which `goto` resolves against the
    // site's address. The earlier mail with the code doesn't match and is waited past.
    const [link] = await lastMail(server, email, /\/reset-password\/\S+/);
    await page.goto(link);
    await page.getByLabel("New password").fill("correct horse");
    await page.keyboard.press("Enter");
    // The new password signs the user in without a further login.
    await page.getByRole("link", { name: "Cripple Creek" }).waitFor();

    await page.getByRole("button", { name: "Main menu" }).click();
    await page.getByRole("button", { name: "Log Out" }).click();
    await page.getByRole("link", { name: "Log In" }).click();
    await page.getByLabel("Email").fill(email);
    await page.keyboard.press("Enter");
    await page.getByLabel("Password").fill("wrong");
    await page.keyboard.press("Enter");
    await page.getByText("Password doesn’t match your account.").waitFor();
    await page.getByLabel("Password").fill("correct horse");
    await page.keyboard.press("Enter");
    await page.getByRole("link", { name: "Cripple Creek" }).waitFor();
    // The used link has expired.
    const stranger = await site.visit(link);
    await stranger.getByLabel("New password").fill("correct horse");
    await stranger.keyboard.press("Enter");
    await stranger.getByText("Sorry, this link has expired.").waitFor();
    expect(site.complaints()).toEqual([]);
  },
);

test("an address that was taken meanwhile says so, and the names stay", async () => {
  const { server } = site;
  const email = "twice@example.org";
  const page = await site.visit("/signup", { size: "phone" });
  await page.getByLabel("Email").fill(email);
  await page.keyboard.press("Enter");
  await page.getByLabel("Login code").fill(await mailedCode(server, email));
  await page.getByLabel("First name").fill("Ada");
  await page.getByLabel("Last name").fill("Lark");
  // The account appears after the code was accepted and before the names are sent, which is the
  // moment this test is about.
  server.addUser({ email });
  await page.getByRole("button", { name: "Continue" }).click();
  await page.getByText("This email address already has an account. Please log in instead.").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  expect(await page.getByLabel("First name").inputValue()).toBe("Ada");
  // Back goes a step back, not out.
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByLabel("Login code").waitFor();
  await page.getByRole("button", { name: "Back" }).click();
  await page.getByLabel("Email").waitFor();
});

test("the desktop shell is signed in through the browser", async () => {
  // The page gets a copy of this object. Its calls are recorded in that copy and are therefore
  // read in the page further down; the array here stays empty.
  const desktop = { platform: "darwin", calls: [] as unknown[] };
  const shell = await site.visit("/app", { bridges: { desktop } });
  // The offline mode installs itself, and starts the page afresh.
  await shell.waitForFunction(
    () =>
      performance
        .getEntriesByType("navigation")
        .some((entry) => (entry as PerformanceNavigationTiming).type === "reload"),
    undefined,
    { timeout: 30_000 },
  );
  await shell.getByRole("button", { name: "Continue" }).click();
  // Until the shell has made its first call this yields `undefined`, which keeps the wait going.
  // The second item of a call is the address.
  const asked = await shell.waitForFunction(() => {
    const test = globalThis as unknown as {
      qmTest: { bridges: { desktop: { calls: [command: string, address: string][] } } };
    };
    return test.qmTest.bridges.desktop.calls[0]?.[1];
  });
  expect(new URL((await asked.jsonValue())!).pathname).toBe("/log-into-desktop");

  // This visitor has a context of their own and is signed in there; the shell is not.
  const browser = await site.visit("/log-into-desktop?path=/privacy", { user: site.server.addUser() });
  const handedOver = await browser.getByRole("link", { name: "Open Quaver Mill App" }).getAttribute("href");
  // The shell opens what it is handed as an address of the site.
  await shell.goto(handedOver!.replace("quavermill:/", ""));
  await shell.getByRole("heading", { name: "Privacy Policy" }).waitFor();
  // The policy can be read by anyone who is handed its path; the library shows that the sign-in
  // came along as well.
  await shell.goto("/app");
  await shell.getByRole("link", { name: "Cripple Creek" }).waitFor();

  await browser.goto("/desktop-sso-complete?redirectUrl=javascript:alert(1)");
  const link = browser.getByRole("link", { name: "Open Quaver Mill App" });
  // A target that would run as a script must not end up in the link; the plain address of the
  // application takes its place.
  expect(await link.getAttribute("href")).toBe("quavermill://app");
});
