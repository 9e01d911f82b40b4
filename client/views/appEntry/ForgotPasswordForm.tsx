/*
 * Asks for an email address and has a password reset mailed to it. OneFieldForm draws the field
 * and is given requestReset as its submit function. That function either stores the address and
 * changes the route, or resolves to a message saying why it was refused.
 */
import type { ReactNode } from "react";
import { eventTracker } from "../../../imports/analytics/eventTracker";
import { errorText } from "../../../imports/lib/errorText";
import { Account } from "../../../platform/connection";
import { markup } from "../../../platform/dialogs";
import type { Message } from "../../../platform/dialogs";
import { router } from "../../../platform/router";
import { entryStore } from "./entryStore";
import { OneFieldForm } from "./OneFieldForm";

/**
 * Resolves to undefined on success and to a message on failure; request errors are turned into
 * messages and not thrown on.
 */
async function requestReset(typed: string): Promise<Message | undefined> {
  const email = typed.trim();
  try {
    await Account.requestPasswordReset(email);
  } catch (error) {
    const reason = errorText(error);
    // An unknown address is told apart by its message text and tracked as an event of its own. Its
    // answer is markup because it holds a link, while other reasons go back as plain text.
    if (reason !== "User not found") {
      eventTracker.passwordResetSendError({ label: reason });
      return reason;
    }
    eventTracker.passwordResetEmailNotFound();
    return markup`Sorry, that email doesn’t match an existing account. Check for typos, or <a href="/signup">sign up for a new account</a>.`;
  }
  eventTracker.passwordResetSent();
  // Stored before the route changes, since the next page names this address.
  entryStore.setInbox(email);
  router.go("forgot-password-sent");
  return undefined;
}

export function ForgotPasswordForm(): ReactNode {
  return (
    <OneFieldForm
      heading="Forgot your password?"
      text="Enter your email below and we'll send you a password reset email."
      caption="Send Password Recovery Email"
      field={{
        type: "email",
        name: "email",
        placeholder: "Enter your email address",
        "aria-label": "Email address",
        autoComplete: "email",
      }}
      submit={requestReset}
    />
  );
}
