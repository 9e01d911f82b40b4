/*
 * Shows the two screens around confirming a new account: one asks the visitor to open the email,
 * the other thanks them and links to the app. The first reads the address that an earlier step
 * left in entryStore; the second depends on no stored state.
 */
import { useEffect, useRef } from "react";
import type { ReactNode } from "react";
import { device } from "../../../platform/device";
import { view } from "../../../platform/views";
import { AppEntryHeader } from "./AppEntryHeader";
import { entryStore } from "./entryStore";
import { Envelope } from "./Envelope";
import { WebEmailButton } from "./WebEmailButton";

/**
 * Without a stored address the sentence reads "your inbox". The webmail button is left out in the
 * phone app, and it renders nothing itself when the mail provider is unknown.
 */
export const SignupVerifyPage = view(() => (
  <div className="appEntryPage">
    <AppEntryHeader />
    <main className="appEntryPage-main">
      <div className="appEntryForm is-centered">
        <Envelope />
        <h1>Now check your email...</h1>
        <p>
          We sent a verification email to <b>{entryStore.inbox() ?? "your inbox"}</b>.
          <br />
          Click the link inside to activate your account!
        </p>
        {!device().isPhoneApp && <WebEmailButton />}
        <p className="text-muted">
          If you don’t see the email after a minute or two, please check your spam folder and double-check
          your email address.
          <br />
          If there's a typo, you can <a href="/signup">sign up again here</a>.
        </p>
      </div>
    </main>
  </div>
));

export function SignupFinishPage(): ReactNode {
  const button = useRef<HTMLAnchorElement>(null);
  // Focuses the link once after mounting, so that pressing Enter opens the app.
  useEffect(() => button.current?.focus(), []);
  return (
    <div className="appEntryPage">
      <AppEntryHeader />
      <main className="appEntryPage-main">
        <div className="appEntryForm is-centered">
          <h1>Thanks for signing up!</h1>
          <p>We hope you enjoy Quaver Mill.</p>
          <a ref={button} className="btn btn-primary btn-lg" href="/app">
            Open Quaver Mill
          </a>
        </div>
      </main>
    </div>
  );
}
