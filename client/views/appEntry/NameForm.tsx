/*
 * Asks a new visitor for a name and creates the account. It depends on two values that earlier
 * steps left in entryStore, the address and the accepted code, and goes back to login if either is
 * missing. Submitting creates the account, signs in with the same code and then opens the next
 * page. Errors are tracked and shown, and the form becomes usable again.
 */
import { useEffect, useRef, useState } from "react";
import type { FormEvent } from "react";
import { Analytics } from "../../../imports/analytics/Analytics";
import { currentTimeZone } from "../../../imports/browser/currentTimeZone";
import { errorText } from "../../../imports/lib/errorText";
import { rpcCreatePasswordlessUserAccount } from "../../../imports/methods/accounts";
import { DisableableButton } from "../../../imports/ui/DisableableButton";
import { Account } from "../../../platform/connection";
import { device } from "../../../platform/device";
import { Dialogs } from "../../../platform/dialogs";
import { router } from "../../../platform/router";
import { view } from "../../../platform/views";
import { campaignTags } from "../../shell/campaignTags";
import { entryStore } from "./entryStore";

/**
 * Short labels for tracking: "userSignup.emailExists" is counted as "account-exists", while a code
 * not listed here is tracked under its own name.
 */
const errorLabels: Record<string, string> = {
  "userSignup.emailExists": "account-exists",
  "userSignup.fakeEmail": "fake-email",
};

/** The last step of signing up: makes the account for the address that the code has proved. */
export const NameForm = view(() => {
  const [submitting, setSubmitting] = useState(false);
  const firstName = useRef<HTMLInputElement>(null);
  const lastName = useRef<HTMLInputElement>(null);
  const email = entryStore.codeEmail();
  const code = entryStore.acceptedCode();
  const { isPhoneApp } = device();
  // Runs after the render, when the first field exists if both values are there. Otherwise it
  // replaces the history entry, so that Back doesn't lead to a step that can't be finished.
  useEffect(() => {
    if (!email || !code) router.go("login", {}, {}, { replace: true });
    else firstName.current?.focus();
  }, [email, code]);
  // Comes after the hooks, which must run in the same order on each render. Below it both values
  // are known to be present, so submit can use them without another check.
  if (!email || !code) return null;

  const submit = async (event: FormEvent) => {
    event.preventDefault();
    setSubmitting(true);
    try {
      // The names are read from the fields themselves, which are mounted whenever the form can be
      // submitted.
      await rpcCreatePasswordlessUserAccount({
        firstName: firstName.current!.value,
        lastName: lastName.current!.value,
        email,
        code,
        utcOffset: currentTimeZone.utcOffset,
        timeZone: currentTimeZone.name,
        utm: campaignTags(),
      });
      // Must wait for the call above, because the account to sign in to exists only after it.
      await Account.signIn({ email, code });
      // The phone app goes straight to the songs, while the web has one more signup page. There
      // the entry is replaced, so Back doesn't return to this form once the account is made.
      if (isPhoneApp) router.go("song-index");
      else router.go("signup-finish", {}, {}, { replace: true });
    } catch (error) {
      const reason = String((error as { error?: unknown }).error);
      Analytics.trackEvent("NewAccount.Error", { label: errorLabels[reason] ?? reason });
      void Dialogs.alert({ message: errorText(error) });
      // Lowered only on failure; after success the form stays disabled while the route changes.
      setSubmitting(false);
    }
  };
  return (
    <form className="appEntryForm" onSubmit={(event) => void submit(event)}>
      <h1>
        {!isPhoneApp && (
          <>
            Just one more question...
            <br />
          </>
        )}
        What’s your name?
      </h1>
      <p>This is used to address you in the app.</p>
      <div className="appEntryForm-row">
        <input
          ref={firstName}
          className="form-control"
          name="firstName"
          required
          placeholder="First name"
          aria-label="First name"
          autoComplete="given-name"
          disabled={submitting}
          onKeyDown={(event) => {
            // Enter in a filled first name moves on to the last name instead of submitting. With
            // the field empty the handler steps aside, and the browser's own check of required
            // fields answers the Enter. The last name has no such handler, so Enter submits from
            // there.
            if (event.key !== "Enter" || !event.currentTarget.checkValidity()) return;
            event.preventDefault();
            lastName.current?.focus();
          }}
        />
        <input
          ref={lastName}
          className="form-control"
          name="lastName"
          required
          placeholder="Last name"
          aria-label="Last name"
          autoComplete="family-name"
          disabled={submitting}
        />
      </div>
      <DisableableButton
        type="submit"
        classes="btn btn-primary btn-block btn-lg"
        caption="Continue"
        disabled={submitting}
      />
    </form>
  );
});
