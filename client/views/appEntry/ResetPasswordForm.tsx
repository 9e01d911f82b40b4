/*
 * Sets a new password with the token from the route's address, then sends the visitor to the song
 * index. OneFieldForm does the asking; setPassword answers it with a message on failure or
 * undefined once the router has moved on.
 */
import type { ReactNode } from "react";
import { errorText } from "../../../imports/lib/errorText";
import { rpcSetPasswordlessFlag } from "../../../imports/methods/accounts";
import { Account } from "../../../platform/connection";
import { markup, ToastAlert } from "../../../platform/dialogs";
import type { Message } from "../../../platform/dialogs";
import { router } from "../../../platform/router";
import { OneFieldForm } from "./OneFieldForm";

async function setPassword(password: string): Promise<Message | undefined> {
  try {
    // Needs a current route with a token parameter, so the form belongs on such a route.
    await Account.resetPassword(router.current()!.params.token!, password);
  } catch (error) {
    const reason = errorText(error);
    // Only this exact text gets the link to a fresh request; other reasons are shown as errorText
    // gives them.
    return reason === "Token expired"
      ? markup`Sorry, this link has expired. You can go <a href="/forgot-password">request a new password reset link</a>, though.`
      : reason;
  }
  // Not awaited, and its failure is swallowed: the password has already been changed, so the
  // visitor goes on regardless.
  rpcSetPasswordlessFlag({ passwordless: false }).catch(() => {});
  ToastAlert.alert("Your password has been changed, and you're now signed in.", "success");
  router.go("song-index");
  return undefined;
}

export function ResetPasswordForm(): ReactNode {
  return (
    <OneFieldForm
      heading="Set your password"
      text="Afterward, you will automatically be signed in."
      caption="Set Password"
      field={{
        type: "password",
        name: "password",
        minLength: 6,
        placeholder: "Enter a new password",
        "aria-label": "New password",
        autoComplete: "new-password",
      }}
      submit={setPassword}
    />
  );
}
