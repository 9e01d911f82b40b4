import { useEffect, useRef, useState } from "react";
import type { FormEvent } from "react";
import { errorText } from "../../../imports/lib/errorText";
import { rpcSetPasswordlessFlag } from "../../../imports/methods/accounts";
import { DisableableButton } from "../../../imports/ui/DisableableButton";
import { Account } from "../../../platform/connection";
import { markup, ToastAlert } from "../../../platform/dialogs";
import type { Message } from "../../../platform/dialogs";
import { router } from "../../../platform/router";
import { view } from "../../../platform/views";
import { ErrorBox } from "./ErrorBox";

export const ResetPasswordForm = view(() => {
  const [submitting, setSubmitting] = useState(false);
  const [errorMessage, setErrorMessage] = useState<Message>("");
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => field.current?.focus(), []);

  const submit = async (event: FormEvent) => {
    event.preventDefault();
    setSubmitting(true);
    try {
      await Account.resetPassword(router.current()!.params.token!, field.current!.value);
    } catch (error) {
      const reason = errorText(error);
      setErrorMessage(
        reason === "Token expired"
          ? markup`Sorry, this link has expired. You can go <a href="/forgot-password">request a new password reset link</a>, though.`
          : reason,
      );
      setSubmitting(false);
      return;
    }
    rpcSetPasswordlessFlag({ passwordless: false }).catch(() => {});
    ToastAlert.alert("Your password has been changed, and you're now signed in.", "success");
    router.go("song-index");
  };
  return (
    <form className="appEntryForm" onSubmit={(event) => void submit(event)}>
      <h1>Set your password</h1>
      <p>Afterward, you will automatically be signed in.</p>
      <ErrorBox message={errorMessage} />
      <input
        ref={field}
        className="form-control"
        type="password"
        name="password"
        required
        minLength={6}
        placeholder="Enter a new password"
        aria-label="New password"
        autoComplete="new-password"
        disabled={submitting}
      />
      <DisableableButton
        type="submit"
        classes="btn btn-primary btn-block btn-lg"
        caption="Set Password"
        disabled={submitting}
      />
    </form>
  );
});
