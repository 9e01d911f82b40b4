/*
 * Checks limits with a fresh server for each test, because counts left by one test would refuse
 * calls in the next. Time passes only by moving the server's clock, and refusals are told apart by
 * their error codes.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { startTestServer, type TestServer } from "../testing/startTestServer";

const hour = 3600_000;

let server: TestServer;
beforeEach(async () => (server = await startTestServer()));
afterEach(() => server.stop());

const tooMany = expect.objectContaining({ error: "too-many-requests" });

test("an address gets four codes an hour and ten a day, also after a restart", async () => {
  let page = await server.page();
  const send = () => page.call("accounts.sendLoginCode", { email: "a@example.org" });
  for (let codes = 0; codes < 4; codes++) await send();
  await expect(send()).rejects.toEqual(tooMany);
  // Codes asked for are counted in the store, so unlike the counts that Limits keeps in memory
  // they outlast a restart.
  await server.restart();
  page = await server.page();
  await expect(send()).rejects.toEqual(tooMany);
  server.clock.advance(hour + 1);
  for (let codes = 0; codes < 4; codes++) await send();
  server.clock.advance(hour + 1);
  // 4 + 4 + 2 makes ten within the day, so the next is refused although this hour has had only
  // two.
  for (let codes = 0; codes < 2; codes++) await send();
  await expect(send()).rejects.toEqual(tooMany);
  expect(server.mails).toHaveLength(10);
});

test("passwords of one address are tried ten times an hour, however many come at once", async () => {
  // All twelve tries are under way together. Exactly ten may reach the password check, so a use
  // must be counted before the slow hashing and not after it.
  const pages = await Promise.all(Array.from({ length: 12 }, () => server.page()));
  server.addUser({ email: "a@example.org" });
  const tries = await Promise.allSettled(
    pages.map((page) => page.call("accounts.signIn", { email: "a@example.org", password: "guess" })),
  );
  const codes = tries.map((result) => result.status === "rejected" && result.reason.error);
  expect(codes.filter((code) => code === "incorrect-password")).toHaveLength(10);
  expect(codes.filter((code) => code === "too-many-requests")).toHaveLength(2);
});

test("a mail that could not be sent is told, and its code is void", async () => {
  await server.stop();
  server = await startTestServer(
    {},
    { mailer: { send: () => Promise.reject(new Error("to a@example.org")) } },
  );
  const page = await server.page();
  await expect(page.call("accounts.sendLoginCode", { email: "a@example.org" })).rejects.toMatchObject({
    error: "mail-failed",
  });
  expect(server.services.store.codes.current("a@example.org")).toBeUndefined();
  // The mailer's error text holds the address, which must not get into the log.
  expect(server.logged.join()).not.toContain("@");
});
