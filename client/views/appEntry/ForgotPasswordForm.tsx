import { useEffect, useRef, useState } from "react";
import type { FormEvent } from "react";
import { eventTracker } from "../../../imports/analytics/eventTracker";
import { errorText } from "../../../imports/lib/errorText";
import { DisableableButton } from "../../../imports/ui/DisableableButton";
import { Account } from "../../../platform/connection";
import { markup } from "../../../platform/dialogs";
import type { Message } from "../../../platform/dialogs";
import { router } from "../../../platform/router";
import { view } from "../../../platform/views";
import { entryStore } from "./entryStore";
import { ErrorBox } from "./ErrorBox";

export const ForgotPasswordForm = view(() => {
  const [submitting, setSubmitting] = useState(false);
  const [errorMessage, setErrorMessage] = useState<Message>("");
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => field.current?.focus(), []);

  const submit = async (event: FormEvent) => {
    event.preventDefault();
    const email = field.current!.value.trim();
    setSubmitting(true);
    try {
      await Account.requestPasswordReset(email);
      eventTracker.passwordResetSent();
      entryStore.setInbox(email);
      router.go("forgot-password-sent");
    } catch (error) {
      const reason = errorText(error);
      if (reason === "User not found") {
        eventTracker.passwordResetEmailNotFound();
        setErrorMessage(
          markup`Sorry, that email doesn’t match an existing account. Check for typos, or <a href="/signup">sign up for a new account</a>.`,
        );
      } else {
        eventTracker.passwordResetSendError({ label: reason });
        setErrorMessage(reason);
      }
      setSubmitting(false);
    }
  };
  return (
    <form className="appEntryForm" onSubmit={(event) => void submit(event)}>
      <h1>Forgot your password?</h1>
      <p>Enter your email below and we'll send you a password reset email.</p>
      <ErrorBox message={errorMessage} />
      <input
        ref={field}
        className="form-control"
        type="email"
        name="email"
        required
        placeholder="Enter your email address"
        aria-label="Email address"
        autoComplete="email"
        disabled={submitting}
      />
      <DisableableButton
        type="submit"
        classes="btn btn-primary btn-block btn-lg"
        caption="Send Password Recovery Email"
        disabled={submitting}
      />
    </form>
  );
});
