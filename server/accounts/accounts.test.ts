/*
 * Runs account flows against one shared test server through pages that call methods as a browser
 * would. Codes and link tokens are read out of the mails that the server collects, and the
 * server's clock is moved forward by hand to let codes, links and sign-ins expire. Since server,
 * store and clock are shared, time moved by one test stays moved for the next, and tests use
 * addresses of their own to keep apart. What a page has been told is checked in its copy of
 * subscription 0, the signed-in user's own.
 */
import { createHmac } from "node:crypto";
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { startTestServer, type TestServer } from "../testing/startTestServer";
import type { TestPage } from "../testing/TestPage";

const minute = 60_000;
const day = 24 * 60 * minute;
const forumKey = "forum key";

/**
 * The second test mails at least four codes to one address within an hour, and its loop may mail
 * more. limits.test.ts shows a fifth being refused, so limits would make this file fail by chance.
 */
let server: TestServer;
beforeAll(async () => (server = await startTestServer({ FORUM_KEY: forumKey, TEST_NO_LIMITS: "1" })));
afterAll(() => server.stop());
// With the list emptied, a mail that was never sent makes the helpers below fail instead of
// reading one left by an earlier test.
beforeEach(() => void (server.mails.length = 0));

/**
 * Matches by the error code alone, so the wording of the reason can change freely.
 */
const refusal = (error: string) => expect.objectContaining({ error });

/**
 * The code must stand alone on a line of the mail, which the m flag lets ^ and $ find.
 */
async function mailedCode(page: TestPage, email: string): Promise<string> {
  await page.call("accounts.sendLoginCode", { email });
  return /^\d{4}$/m.exec(server.mails.at(-1)!.text)![0];
}

/** The token in the link of the last mail. */
function mailedToken(): string {
  // 32 random bytes are 256 bits, and base64url holds 6 in a character: 43 characters without
  // padding, the length that newToken gives.
  return /\/([\w-]{43})$/m.exec(server.mails.at(-1)!.text)![1]!;
}

test("an account is made with a mailed code, and only after the code was accepted", async () => {
  const page = await server.page();
  const email = "Grace@Example.org ";
  const code = await mailedCode(page, email);
  const account = { firstName: " Grace ", lastName: "Note", email, code, utm: {} };
  await expect(page.call("accounts.createUserPasswordless", account)).rejects.toEqual(
    refusal("code-refused"),
  );
  // The same code was right before too, but nobody had had it accepted. The answer is empty
  // because the address has no account yet; further down it holds the userId.
  expect(await page.call("accounts.checkCode", { email, code })).toEqual({});

  // Longer than the 15 minutes an unaccepted code lives, so this shows that accepting a code gives
  // it more time.
  server.clock.advance(20 * minute);
  await page.call("accounts.createUserPasswordless", account);
  const { userId } = await page.call<{ userId: string }>("accounts.signIn", { email, code });
  expect(page.user).toBe(userId);
  expect(page.copyOf(0).get(userId)).toMatchObject({
    emails: [{ address: "grace@example.org", verified: true }],
    passwordless: true,
    profile: { firstName: "Grace", lastName: "Note", lastSeenVersion: expect.any(String) },
  });

  // Making the account left the code usable for one sign-in, and that sign-in has spent it.
  await expect(page.call("accounts.signIn", { email, code })).rejects.toEqual(refusal("code-refused"));
  const again = await mailedCode(page, email);
  expect(await page.call("accounts.checkCode", { email, code: again })).toEqual({ userId });
  await expect(page.call("accounts.createUserPasswordless", { ...account, code: again })).rejects.toEqual(
    refusal("userSignup.emailExists"),
  );
});

test("a code is dead after three wrong tries, after 15 minutes, and when a newer one was mailed", async () => {
  const page = await server.page();
  const email = "codes@example.org";
  const check = (code: string) => page.call("accounts.checkCode", { email, code });
  // Gives a code that surely differs from the mailed one, whatever that is.
  const wrong = (code: string) => (code === "0000" ? "0001" : "0000");

  const tried = await mailedCode(page, email);
  for (let tries = 0; tries < 3; tries++)
    await expect(check(wrong(tried))).rejects.toEqual(refusal("code-refused"));
  // The right code now fails, since three wrong tries have killed it.
  await expect(check(tried)).rejects.toEqual(refusal("code-refused"));

  const late = await mailedCode(page, email);
  // One millisecond past the limit, so the test also notices a limit that grew slightly.
  server.clock.advance(15 * minute + 1);
  await expect(check(late)).rejects.toEqual(refusal("code-refused"));

  const replaced = await mailedCode(page, email);
  let newer = await mailedCode(page, email);
  // There are only 10,000 codes, so two in a row can be equal. Then the replaced code would
  // rightly be accepted and the next check would fail.
  while (newer === replaced) newer = await mailedCode(page, email);
  // This counts as one wrong try against the newer code, which bears it, as fewer than three were
  // made.
  await expect(check(replaced)).rejects.toEqual(refusal("code-refused"));
  expect(await check(newer)).toEqual({});
});

test("a password is set by a mailed link, which ends all other sign-ins", async () => {
  const id = server.addUser({ email: "pass@example.org" });
  const other = await server.page(id);
  const page = await server.page(id);
  await page.call("accounts.requestPasswordReset", { email: "pass@example.org" });
  const token = mailedToken();
  // The refused password must not use up the link, because the same token has to work in the next
  // call.
  await expect(page.call("accounts.resetPassword", { token, password: "short" })).rejects.toMatchObject({
    error: "bad-request",
    reason: "Password is not valid",
  });
  await page.call("accounts.resetPassword", { token, password: "a long one" });
  // The other page hears of its lost sign-in by a pushed message and not by an answer, so the test
  // has to wait for it.
  await other.until(() => other.user === null);
  expect(other.copyOf(0).size).toBe(0);
  expect(page.user).toBe(id);
  expect(page.copyOf(0).get(id)).toMatchObject({ passwordless: false });

  await expect(page.call("accounts.resetPassword", { token, password: "a long one" })).rejects.toMatchObject({
    reason: "Token expired",
  });
  // Tried from the other page, which the reset has signed out, so that a success is a real new
  // sign-in.
  const signIn = (password: string, email = "pass@example.org") =>
    other.call("accounts.signIn", { email, password });
  await expect(signIn("another one")).rejects.toMatchObject({ reason: "Incorrect password" });
  await expect(signIn("a long one", "nobody@example.org")).rejects.toMatchObject({
    reason: "User not found",
  });
  expect(await signIn("a long one")).toMatchObject({ userId: id });
  expect(await other.call("accounts.lookupEmail", { email: "pass@example.org" })).toEqual({
    verified: true,
    hasPassword: true,
  });
});

test("links work once, for what they are and as long as they live", async () => {
  const id = server.addUser({ email: "links@example.org" });
  const taken = server.addUser({ email: "taken@example.org" });
  const page = await server.page(id);
  const visitor = await server.page();
  const magic = (magicCode: string) => visitor.call("accounts.signIn", { magicCode });
  const gone = { reason: "This link has expired or been used already." };

  // A signed-in page fetches a token that signs in another page, here the visitor; the first use
  // spends it.
  const handOff = await page.call<string>("getMagicLoginToken");
  expect(await magic(handOff)).toMatchObject({ userId: id });
  await expect(magic(handOff)).rejects.toMatchObject(gone);
  const late = await page.call<string>("getMagicLoginToken");
  // A hand-off token lives five minutes, and this is one millisecond more.
  server.clock.advance(5 * minute + 1);
  await expect(magic(late)).rejects.toMatchObject(gone);

  // The capital T shows that addresses are compared without regard to case.
  await expect(page.call("user.addEmail", { email: "Taken@example.org" })).rejects.toEqual(
    refusal("users.methods.addEmail.emailExists"),
  );
  await page.call("user.addEmail", { email: "new@example.org" });
  const change = mailedToken();
  // A token for changing the address is no sign-in link. The failed attempt must not spend it
  // either, as the next line uses it for its real purpose.
  await expect(magic(change)).rejects.toMatchObject(gone);
  await visitor.call("accounts.signIn", { newEmailVerificationToken: change });
  await page.until(() => JSON.stringify(page.copyOf(0).get(id)).includes("new@example.org"));

  await page.call("user.addEmail", { email: "soon@example.org" });
  const tooLate = mailedToken();
  // The address was free when the mail went out and is given to another user before the link is
  // opened. So it has to be checked again when the link is used, not only when it is asked for.
  server.services.store.change(() => server.services.store.users.setEmail(taken, "soon@example.org"));
  await expect(visitor.call("accounts.signIn", { newEmailVerificationToken: tooLate })).rejects.toEqual(
    refusal("users.methods.addEmail.emailExists"),
  );
});

test("a sign-in lives for half a year after its last use, and ends at sign-out", async () => {
  const id = server.addUser();
  const page = await server.page(id);
  // Twice 100 days is more than the 181 days that end a sign-in below. The second connect succeeds
  // only because the first one has prolonged it.
  server.clock.advance(100 * day);
  expect((await page.connect()).user).toBe(id);
  server.clock.advance(100 * day);
  expect((await page.connect()).user).toBe(id);
  await page.call("accounts.signOut");
  expect(page.user).toBe(null);
  expect((await page.connect()).user).toBe(null);

  const forgotten = await server.page(id);
  // This page has not connected in between, so nothing has prolonged its sign-in.
  server.clock.advance(181 * day);
  expect((await forgotten.connect()).user).toBe(null);
});

test("a deleted account leaves shared music without a name, and tells its page last", async () => {
  const id = server.addUser({ email: "leaving@example.org" });
  // Two pages of one user: one deletes the account and must get its answer, the other must be
  // signed out from afar.
  const [page, other] = [await server.page(id), await server.page(id)];
  await page.call("touchLastVisit", {});
  await page.call("user.sendAccountDeletionConfirmationEmail");
  await other.call("accounts.signIn", { magicCode: mailedToken() });
  await page.call("deleteAccount", {});
  // deleteAccount is the third call of this page, hence id 3.
  const done = page.messages.findIndex((message) => message.t === "done" && message.id === 3);
  await page.until(() => page.user === null);
  // The page has to get the answer before the message that signs it out. Connection does this for
  // methods marked answersFirst by holding changes back until the answer is sent.
  expect(page.messages.findIndex((message) => message.t === "docs" && message.user === null)).toBeGreaterThan(
    done,
  );
  await other.until(() => other.user === null);
  expect(server.services.store.users.find(id)).toBeUndefined();
  // The month still counts active users after the account is gone, so the statistics survive a
  // deletion.
  expect(server.services.store.visits.perMonth().at(-1)!.activeUsers).toBeGreaterThan(0);
});

test("who may impersonate acts as others, but leaves no traces and gains no rights", async () => {
  const [helper, plain, admin] = [["impersonator"], [], ["admin"]].map((roles) =>
    server.addUser({ roles }),
  ) as [string, string, string];
  const page = await server.page(helper);
  // Without the role the call is refused, whoever the target is.
  await expect((await server.page(plain)).call("impersonateUser", helper)).rejects.toEqual(
    refusal("unauthorized"),
  );
  // An admin cannot be the target, or the helper would gain rights that the own account lacks.
  await expect(page.call("impersonateUser", admin)).rejects.toEqual(refusal("unauthorized"));

  const { token } = await page.call<{ token: string }>("impersonateUser", plain);
  expect(page.user).toBe(plain);
  // The helper's own record has left the copy; only the impersonated user remains.
  expect([...page.copyOf(0).keys()]).toEqual([plain]);
  // No hand-off token is given out, since it would turn the borrowed sign-in into an ordinary one.
  expect(await page.call("getMagicLoginToken")).toBeUndefined();
  // Both calls succeed but must change nothing: the minutes stay 0 and the preferences empty.
  await page.call("updatePlayedMinutes", { inc: 1 });
  await page.call("touchLastVersion", { version: "1.0" });
  expect(page.copyOf(0).get(plain)).toMatchObject({ playedMinutes: 0, profile: { preferences: {} } });

  // The page still holds the helper's own token, which is put aside to connect with the other one
  // and come back later.
  const ownToken = page.token;
  page.token = token;
  expect((await page.connect()).user).toBe(plain);
  // Impersonation ends after eight hours although the page connected in between, which prolongs
  // ordinary sign-ins. The helper's own sign-in outlives it.
  server.clock.advance(8 * 60 * minute + 1);
  expect((await page.connect()).user).toBe(null);
  page.token = ownToken;
  expect((await page.connect()).user).toBe(helper);
});

test("the forum is told who signs in, by its own signed request only", async () => {
  const id = server.addUser({ email: "forum@example.org", firstName: "Ab Cd", lastName: "E'f-Gé" });
  const page = await server.page(id);
  // Signs as forumAnswer does: a hex HMAC over the base64 text, not over what it decodes to.
  const sign = (text: string) => createHmac("sha256", forumKey).update(text).digest("hex");
  const sso = Buffer.from("nonce=n1&return_sso_url=https%3A%2F%2Fforum.example.org%2Fsso").toString("base64");
  // The same signature in capitals is refused, as it is compared byte by byte and not as a hex
  // number.
  await expect(page.call("forum.signOn", { sso, sig: sign(sso).toUpperCase() })).rejects.toEqual(
    refusal("invalid-signature"),
  );
  const { url } = await page.call<{ url: string }>("forum.signOn", { sso, sig: sign(sso) });
  const answer = new URL(url);
  expect(answer.origin + answer.pathname).toBe("https://forum.example.org/sso");
  const payload = answer.searchParams.get("sso")!;
  expect(answer.searchParams.get("sig")).toBe(sign(payload));
  // The é is dropped from both names. The username also loses the spaces and the apostrophe: "Ab
  // Cd" and "E'f-Gé" become AbCdEf-G.
  expect(Buffer.from(payload, "base64").toString()).toBe(
    `nonce=n1&email=forum%40example.org&external_id=${id}&name=Ab%20Cd%20E'f-G&username=AbCdEf-G`,
  );
});
