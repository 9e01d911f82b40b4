/*
 * Runs the first step of signing in or up: it takes an email address, looks it up and branches. A
 * verified account with a password gets a password field in the same form; other known accounts
 * are mailed a code and go on to the code step. An unknown address gets a code at once on the
 * signup page, and NotFoundPanel elsewhere. The submitting flag is shared by these paths: it is
 * raised before a request and lowered when the visitor has to act here again, but stays up when
 * the route changes.
 */
import { useEffect, useRef, useState } from "react";
import type { FormEvent, ReactNode } from "react";
import { eventTracker } from "../../../imports/analytics/eventTracker";
import { errorText } from "../../../imports/lib/errorText";
import { safeInternalPath } from "../../../imports/lib/links";
import { rpcLookUpEmailAddress, rpcSendLoginCode } from "../../../imports/methods/accounts";
import { DisableableButton } from "../../../imports/ui/DisableableButton";
import { Account, connection } from "../../../platform/connection";
import { device } from "../../../platform/device";
import { Dialogs } from "../../../platform/dialogs";
import { slideFade, Transition } from "../../../platform/motion";
import { Reports } from "../../../platform/reports";
import { router } from "../../../platform/router";
import { settings } from "../../../platform/settings";
import { view } from "../../../platform/views";
import { entryStore } from "./entryStore";

/**
 * Stands in for the sign-up button of NotFoundPanel in the phone app on Android.
 */
const cannotSignUpHere =
  "You can’t sign up for Quaver Mill in the app. Sorry, we know it’s a hassle. Join and come back to start practicing with Quaver Mill.";

interface FormProps {
  /**
   * Where to go after signing in with a password; it also affects the heading. Null leads to the
   * song index.
   */
  redirect: string | null;
  signup?: true;
}

/** Asks for the address first; what comes next depends on the kind of account it has. */
export const EmailPasswordForm = view(({ redirect, signup }: FormProps) => {
  const [submitting, setSubmitting] = useState(false);
  const [email, setEmail] = useState("");
  // Divides the form into its two stages: false while the address is asked for, true once the
  // lookup has found a password. It then locks the email field, and submit calls signIn in place
  // of lookUp.
  const [passwordRequired, setPasswordRequired] = useState(false);
  const [passwordIncorrect, setPasswordIncorrect] = useState(false);
  // While set, NotFoundPanel replaces the form. It keeps the address that was looked up, so
  // signing up uses exactly that one.
  const [notFound, setNotFound] = useState<{ email: string; disposable: boolean } | null>(null);
  const emailField = useRef<HTMLInputElement>(null);
  const passwordField = useRef<HTMLInputElement>(null);
  const { isPhoneApp } = device();
  // Runs on the first render and again when the visitor chooses to try another address, since the
  // form and its field are then mounted anew.
  useEffect(() => {
    if (!notFound) emailField.current?.focus();
  }, [notFound]);
  useEffect(() => {
    if (passwordRequired) passwordField.current?.focus();
  }, [passwordRequired]);

  // Mails a code and moves on to the code step. It handles its own errors, so callers needn't
  // catch them or lower the submitting flag.
  const sendCode = async (to: string) => {
    setSubmitting(true);
    try {
      await rpcSendLoginCode({ email: to });
      // Must come before the route change: the code step reads this address and sends the visitor
      // back to login if it is empty.
      entryStore.setCodeEmail(to);
      router.go("login-code");
    } catch (error) {
      Reports.exception(error);
      void Dialogs.alert({ message: `Could not send login code. ${errorText(error)}` });
      setSubmitting(false);
    }
  };

  const lookUp = async (address: string) => {
    try {
      const { verified, hasPassword } = await rpcLookUpEmailAddress({ email: address });
      // A password counts only if the address is verified too; otherwise the code both proves the
      // address and signs in. The return skips the lowering of the flag at the end, which sendCode
      // sees to.
      if (!verified || !hasPassword) return await sendCode(address);
      setPasswordRequired(true);
    } catch (error) {
      // An error without such a field becomes the text "undefined", which fails the prefix test
      // below and so is reported and shown like any unexpected failure.
      const code = String((error as { error?: unknown }).error);
      if (!code.startsWith("email-not-found")) {
        Reports.exception(error, { email: address });
        void Dialogs.alert({ message: errorText(error) });
      } else if (signup) return sendCode(address);
      else {
        eventTracker.loginFailed({ label: "email-not-found" });
        // The code's beginning tells that the address is unknown, and the word "disposable"
        // anywhere in it tells why signing up is refused.
        setNotFound({ email: address, disposable: code.includes("disposable") });
      }
    }
    // Reached when the visitor has to act here: to type a password, to choose in NotFoundPanel, or
    // to try again after an error.
    setSubmitting(false);
  };

  const signIn = async () => {
    try {
      // The password isn't kept in state but read from its field, which is present because signIn
      // runs only in the password stage.
      await Account.signIn({ email: email.trim(), password: passwordField.current!.value });
      // The route changes in a later task, after this function has ended. The submitting flag
      // stays up, so the form can't be sent again meanwhile.
      setTimeout(() => router.go(redirect ? safeInternalPath(redirect) : "song-index"));
    } catch (error) {
      setSubmitting(false);
      // A wrong password is recognised by its message text, so this string must match what
      // errorText returns. Anything else is reported and shown in a dialog, not beside the field.
      if (errorText(error) !== "Incorrect password") {
        Reports.exception(error, { email });
        void Dialogs.alert({ message: errorText(error) });
        return;
      }
      eventTracker.loginFailed({ label: "wrong-password" });
      setPasswordIncorrect(true);
      // The field is disabled while submitting, so selecting waits until a render has had the
      // chance to enable it. The visitor can then type over the wrong password.
      setTimeout(() => passwordField.current?.select());
    }
  };

  // In the phone app this mails a one-time code and no reset link, matching the button's other
  // caption there. Elsewhere the address is stored before the route changes, because the next page
  // shows it.
  const resetPassword = async () => {
    const address = email.trim();
    if (isPhoneApp) return sendCode(address);
    setSubmitting(true);
    try {
      await Account.requestPasswordReset(address);
      eventTracker.passwordResetSent();
      entryStore.setInbox(address);
      router.go("forgot-password-sent");
    } catch (error) {
      eventTracker.passwordResetSendError({ label: errorText(error) });
      void Dialogs.alert({ message: `Error while sending reset-password email. ${errorText(error)}` });
      setSubmitting(false);
    }
  };

  const submit = (event: FormEvent) => {
    event.preventDefault();
    setSubmitting(true);
    // Clears the old error before a new attempt, so the message doesn't stand beside a password
    // still being checked.
    setPasswordIncorrect(false);
    void (passwordRequired ? signIn() : lookUp(email.trim()));
  };

  // The typed address stays in state while the panel is shown, so trying again brings the form
  // back with it filled in for correction.
  if (notFound)
    return (
      <NotFoundPanel
        {...notFound}
        submitting={submitting}
        onTryAgain={() => setNotFound(null)}
        onSignUp={() => void sendCode(notFound.email)}
      />
    );
  const isOffline = connection.offline();
  return (
    <form className="appEntryForm" onSubmit={submit}>
      <Heading redirect={redirect} signup={signup} passwordRequired={passwordRequired} />
      <input
        ref={emailField}
        className={`form-control${passwordRequired ? " is-known" : ""}`}
        type="email"
        name="email"
        required
        placeholder="Email"
        aria-label="Email"
        autoComplete="email"
        value={email}
        onChange={({ currentTarget }) => setEmail(currentTarget.value)}
        disabled={submitting || passwordRequired}
      />
      <Transition type={slideFade} options={{ duration: 300 }}>
        {passwordRequired && (
          <input
            ref={passwordField}
            className="form-control"
            type="password"
            name="password"
            required
            placeholder="Password"
            aria-label="Password"
            aria-invalid={passwordIncorrect}
            aria-describedby={passwordIncorrect ? "wrong-password" : undefined}
            autoComplete="current-password"
            disabled={submitting}
          />
        )}
      </Transition>
      <DisableableButton
        type="submit"
        classes="btn btn-primary btn-block btn-lg"
        caption={passwordRequired ? "Log In" : "Next"}
        disabled={submitting || isOffline}
      />
      {isOffline && (
        <p className="form-hint" role="status">
          Can't reach the server. Is your internet working?
        </p>
      )}
      {passwordRequired && (
        <div className={`appEntryForm-reset${passwordIncorrect ? " has-error" : ""}`}>
          <span id="wrong-password" aria-live="polite">
            {passwordIncorrect ? "Password doesn’t match your account." : isPhoneApp && "OR"}
          </span>
          <button
            type="button"
            className="btn-link"
            disabled={submitting}
            onClick={() => void resetPassword()}
          >
            {isPhoneApp ? "Email Me a One-Time Login Code" : "Reset Your Password"}
          </button>
        </div>
      )}
    </form>
  );
});

/**
 * The order of the tests decides: the password stage wins over signup, and signup over the hints
 * in redirect. A redirect that contains both "discourse" and "beta" gets the forum heading.
 */
function Heading({
  redirect,
  signup,
  passwordRequired,
}: FormProps & { passwordRequired: boolean }): ReactNode {
  if (passwordRequired) return <h1>Log in with your existing account:</h1>;
  if (signup && device().isPhoneApp)
    return (
      <h1>Create a new account or log into an existing account by entering your email address below:</h1>
    );
  if (signup) return <h1>Let’s play!</h1>;
  if (redirect?.includes("discourse"))
    return <h1>Please log in with your Quaver Mill account to post on the forum:</h1>;
  if (redirect?.includes("beta"))
    return <h1>Please log in to the beta version with your existing Quaver Mill account:</h1>;
  return <h1>What’s your email?</h1>;
}

interface NotFoundProps {
  email: string;
  disposable: boolean;
  submitting: boolean;
  onTryAgain(): void;
  onSignUp(): void;
}

/**
 * Offers another try in all cases and signing up only in some. The phone app on Android is tested
 * first, so a disposable address there gets the general notice and not the one about its kind.
 */
function NotFoundPanel({ email, disposable, submitting, onTryAgain, onSignUp }: NotFoundProps): ReactNode {
  const { isPhoneApp, isAndroid } = device();
  return (
    <div className="appEntryForm">
      <p role="alert">
        Couldn’t find an account under <b>{email}</b>
      </p>
      <button
        type="button"
        className="btn btn-secondary btn-block btn-lg"
        disabled={submitting}
        onClick={onTryAgain}
        data-autofocus
      >
        Try another email address (or fix a typo)
      </button>
      {isPhoneApp && isAndroid ? (
        <p>{cannotSignUpHere}</p>
      ) : disposable ? (
        <p>
          Our system flagged this as a “disposable” email address, so you can’t sign up for a new account with
          it. If this is a mistake, <a href={`mailto:${settings.supportEmailAddress}`}>please contact us</a>.
        </p>
      ) : (
        <DisableableButton
          classes="btn btn-success btn-block btn-lg"
          caption={`Sign up for a new account with\u00a0${email}`}
          disabled={submitting}
          onClick={onSignUp}
        />
      )}
    </div>
  );
}
