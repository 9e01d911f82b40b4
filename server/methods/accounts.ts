/*
 * Defines the methods by which a page finds, creates, enters, leaves and deletes an account. A
 * mailed code is first checked and marked as accepted, after which it can create an account; it
 * can also sign in directly. Passwords, codes and one-time tokens all end in `signInAs`, which
 * moves the page to the new sign-in and ends its old one. Tokens pass through `signInByToken`,
 * which finds, spends and applies them within one store change.
 */
import { z } from "zod";
import { currentVersion } from "../../types/currentVersion";
import { MethodError } from "../../types/MethodError";
import { newRecordId } from "../../types/newRecordId";
import { forumAnswer } from "../accounts/forumAnswer";
import { isThrowAway } from "../accounts/isThrowAway";
import { hashPassword, isPassword } from "../accounts/passwords";
import { removeAccount } from "../accounts/removeAccount";
import { mailOut } from "../mail/mailOut";
import { texts } from "../mail/texts";
import type { OneTimeToken, TokenKind } from "../store/OneTimeTokens";
import type { Store } from "../store/Store";
import { emailField, nameFields } from "./emailField";
import { method, noArgument, writingMethod } from "./method";
import type { MethodContext } from "./MethodContext";

/**
 * Trimmed, because a code copied from a mail easily brings spaces along.
 */
const codeField = z.string().trim().max(20);
const tokenField = z.string().max(200);
const passwordField = z.string().min(6).max(200).meta({ title: "Password" });
const tagField = z.string().max(200).optional();

const userNotFound = () => new MethodError("user-not-found", "User not found");

method("accounts.lookupEmail", z.object({ email: emailField }), ({ store }, { email }) => {
  const user = store.users.findByEmail(email);
  if (user) return { verified: user.emails[0]!.verified, hasPassword: !user.passwordless };
  // The error code tells the page whether the unknown address is a throw-away one, which
  // `accounts.createUserPasswordless` would refuse.
  const code = isThrowAway(email) ? "email-not-found-disposable" : "email-not-found";
  throw new MethodError(code, "There is no account with this email address.");
});

method(
  "accounts.sendLoginCode",
  z.object({ email: emailField }),
  async (context, { email }) => {
    const { accounts, store } = context;
    const code = accounts.newCode(email);
    // If the mail fails, the new code is spent, so no code stays valid that was never delivered.
    await mailOut(context, { kind: "code", to: email, ...texts.code(code) }, () => store.codes.spend(email));
  },
  { outside: true },
);

method(
  "accounts.checkCode",
  z.object({ email: emailField, code: codeField }),
  ({ accounts, store, source }, { email, code }) => {
    accounts.checkCode(email, code, source);
    // Leaves the mark that `accounts.createUserPasswordless` asks for with `mustBeAccepted`. The
    // code isn't spent here, as the next step sends it again.
    store.change(() => store.codes.accept(email));
    const user = store.users.findByEmail(email);
    // An answer without `userId` means that the code was right but the address has no account yet.
    return user ? { userId: user._id } : {};
  },
);

const NewAccount = z.object({
  ...nameFields,
  email: emailField,
  code: codeField,
  utcOffset: z.number().nullish(),
  timeZone: z.string().max(100).nullish(),
  utm: z
    .object({ campaign: tagField, medium: tagField, source: tagField, term: tagField, content: tagField })
    .nullish(),
});

method("accounts.createUserPasswordless", NewAccount, (context, { email, code, ...account }) => {
  const { accounts, store, source, answerOnce } = context;
  // Checked again because the page could call this method without `accounts.checkCode` before it.
  accounts.checkCode(email, code, source, { mustBeAccepted: true });
  if (store.users.findByEmail(email))
    throw new MethodError(
      "userSignup.emailExists",
      "This email address already has an account. Please log in instead.",
    );
  if (isThrowAway(email))
    throw new MethodError("userSignup.fakeEmail", "Please use a permanent email address.");
  const { firstName, lastName, utcOffset, timeZone, utm } = account;
  // The new user and the answer are kept in one transaction, so the account can't be stored
  // without its answer.
  answerOnce(() =>
    store.users.insert({
      _id: newRecordId(),
      email,
      firstName,
      lastName,
      // Without it the user would never be told of a new version.
      lastSeenVersion: currentVersion,
      private: { utcOffset: utcOffset ?? undefined, timeZone: timeZone ?? undefined, utm: utm ?? undefined },
    }),
  );
});

/**
 * The first form that fits wins, and zod drops keys a form doesn't name: an argument with both
 * `password` and `code` is treated as a password sign-in.
 */
const SignIn = z.union([
  z.object({ email: emailField, password: z.string().max(200) }),
  z.object({ email: emailField, code: codeField }),
  z.object({ magicCode: tokenField }),
  z.object({ newEmailVerificationToken: tokenField }),
]);

method(
  "accounts.signIn",
  SignIn,
  async (context, argument) => {
    if ("password" in argument) return signInByPassword(context, argument.email, argument.password);
    if ("code" in argument) return signInByCode(context, argument.email, argument.code);
    if ("magicCode" in argument)
      return signInByToken(context, argument.magicCode, ["handOff", "deletion"], (store, { kind, user }) => {
        // A deletion link is sent by mail, so using it shows that the address is the user's. A
        // `handOff` token is given to a page and shows nothing of the kind.
        if (kind === "deletion") store.users.setVerified(user);
      });
    return signInByToken(
      context,
      argument.newEmailVerificationToken,
      ["newEmail"],
      (store, { user, email }) => {
        // Another account may have taken the address since the link was made, so this is looked up
        // in the same change that sets it.
        const owner = store.users.findByEmail(email!);
        if (owner && owner._id !== user) throw emailExists();
        store.users.setEmail(user, email!);
        // Links mailed to the old address must not open the account any more.
        store.tokens.removeAllOf(user);
      },
    );
  },
  { secret: true },
);

async function signInByPassword(context: MethodContext, email: string, password: string) {
  const { limits, source, store } = context;
  // One count for where the tries come from and one for the account they aim at. Both are taken
  // before the lookup and given back only on success, so an unknown address costs a try as well.
  limits.use("wrongSecret", source);
  limits.use("wrongPassword", email);
  const user = store.users.findByEmail(email);
  if (!user) throw userNotFound();
  const hash = store.users.passwordHash(user._id);
  // An account without a password gets the same answer as a wrong password.
  if (!hash || !(await isPassword(password, hash)))
    throw new MethodError("incorrect-password", "Incorrect password");
  // Counted before the slow comparison, or many tries at once would all pass.
  limits.giveBack("wrongSecret", source);
  limits.giveBack("wrongPassword", email);
  return signInAs(
    context,
    store.change(() => store.signIns.add(user._id)),
  );
}

function signInByCode(context: MethodContext, email: string, code: string) {
  const { accounts, source, store } = context;
  accounts.checkCode(email, code, source);
  const user = store.users.findByEmail(email);
  if (!user) throw userNotFound();
  return signInAs(
    context,
    store.change(() => {
      // The code works once, and since it was mailed, it also proves the address.
      store.codes.spend(email);
      store.users.setVerified(user._id);
      return store.signIns.add(user._id);
    }),
  );
}

/** Spends a one-time token, does what it is for, and signs the page in as its user. */
function signInByToken(
  context: MethodContext,
  token: string,
  kinds: TokenKind[],
  use: (store: Store, found: OneTimeToken) => void,
  refusal = "This link has expired or been used already.",
) {
  const { store } = context;
  return signInAs(
    context,
    store.change(() => {
      // Only the kinds named by the caller are accepted: a `reset` token sent as `magicCode` is
      // refused like an unknown one.
      const found = store.tokens.find(token, ...kinds);
      // The user is looked up too, because a token may outlive its account.
      if (!found || !store.users.find(found.user)) throw new MethodError("link-refused", refusal);
      store.tokens.spend(token);
      use(store, found);
      return store.signIns.add(found.user);
    }),
  );
}

/** Makes the page act under a new sign-in, and ends the one that this replaces. */
function signInAs(context: MethodContext, token: string): { userId: string; token: string } {
  const { store } = context;
  // Read before `changeSignIn`, because afterwards the context may already name the new sign-in.
  const before = context.signIn;
  // `token` must come from a `signIns.add` just before, otherwise there is nothing to find.
  const signIn = store.signIns.find(token)!;
  context.changeSignIn(signIn);
  if (before) store.change(() => store.signIns.end(before.hash));
  return { userId: signIn.user, token };
}

writingMethod("accounts.signOut", noArgument, ({ signIn, store }) => {
  if (signIn) store.signIns.end(signIn.hash);
});

method(
  "accounts.requestPasswordReset",
  z.object({ email: emailField }),
  async (context, { email }) => {
    const { limits, settings, store } = context;
    const user = store.users.findByEmail(email);
    if (!user) throw userNotFound();
    // Counted by the receiving address, so one mailbox can't be flooded from many places.
    limits.use("mail", email);
    const token = store.change(() => store.tokens.add("reset", user._id));
    await mailOut(
      context,
      { kind: "reset", to: email, ...texts.reset(`${settings.rootUrl}/reset-password/${token}`) },
      () => store.tokens.spend(token),
    );
  },
  { outside: true },
);

method(
  "accounts.resetPassword",
  z.object({ token: tokenField, password: passwordField }),
  async (context, { token, password }) => {
    const expired = "Token expired";
    // A first look, so that a dead link doesn't cost a slow hash. `signInByToken` looks again,
    // because the token may have been spent while the hash was made.
    if (!context.store.tokens.find(token, "reset")) throw new MethodError("link-refused", expired);
    const hash = await hashPassword(password);
    return signInByToken(
      context,
      token,
      ["reset"],
      (store, { user }) => {
        store.users.setPassword(user, hash);
        store.users.setVerified(user);
        // Other links mailed earlier, such as a second reset link, stop working along with the old
        // password.
        store.tokens.removeAllOf(user);
        // That of this page is replaced in a moment.
        store.signIns.endAllOf(user, context.signIn?.hash);
      },
      expired,
    );
  },
  { secret: true },
);

method(
  "accounts.verifyEmail",
  z.object({ token: tokenField }),
  (context, { token }) =>
    signInByToken(
      context,
      token,
      ["verification"],
      (store, { user }) => store.users.setVerified(user),
      "Verify email link expired",
    ),
  { secret: true },
);

// Whether there is a password follows from the stored hash alone; pages still say it after a reset.
method("accounts.setPasswordless", z.object({ passwordless: z.boolean() }), ({ user }) => void user);

// Gives a token by which another page can sign in as the same user through `magicCode`, or nothing
// when signed out.
method(
  "getMagicLoginToken",
  noArgument,
  ({ signIn, store }) =>
    // Who acts as a user must not take a full sign-in elsewhere.
    signIn && !signIn.actor ? store.change(() => store.tokens.add("handOff", signIn.user)) : undefined,
  { secret: true },
);

// Removal and answer are kept together, since once the user is gone a repeated call could no
// longer be answered by doing the work again.
method(
  "deleteAccount",
  noArgument,
  ({ user, store, answerOnce }) => answerOnce(() => removeAccount(store, user._id, user.emails[0]!.address)),
  { answersFirst: true },
);

method(
  "forum.signOn",
  z.object({ sso: z.string().max(10_000), sig: z.string().max(200) }),
  (context, { sso, sig }) => {
    const { user, settings } = context;
    // The forum gets its user from this answer, so an address that nobody has confirmed must not
    // be passed to it.
    if (!user.emails[0]!.verified)
      throw new MethodError("unauthorized", "Please confirm your email address first.");
    return { url: forumAnswer(settings.forumKey, sso, sig, user) };
  },
);

export function emailExists(): MethodError {
  return new MethodError(
    "users.methods.addEmail.emailExists",
    "This email is already in use by another account.",
  );
}
