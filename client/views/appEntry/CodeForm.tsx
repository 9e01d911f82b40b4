/*
 * Shows the step where the visitor types the mailed login code, and lets them ask for another one.
 * The address comes from entryStore, where the earlier step put it before routing here.
 * LoginCodeInput does the checking; this component only handles the missing address and the
 * resending.
 */
import { useEffect, useState } from "react";
import { errorText } from "../../../imports/lib/errorText";
import { rpcSendLoginCode } from "../../../imports/methods/accounts";
import { Dialogs } from "../../../platform/dialogs";
import { router } from "../../../platform/router";
import { settings } from "../../../platform/settings";
import { view } from "../../../platform/views";
import { entryStore } from "./entryStore";
import { LoginCodeInput } from "./LoginCodeInput";

/** Takes the mailed code. */
export const CodeForm = view(() => {
  const [resent, setResent] = useState(false);
  const email = entryStore.codeEmail();
  // Without an address there is nothing to check a code against, so the visitor starts over at
  // login. Replacing the history entry keeps Back from returning to this dead end.
  useEffect(() => {
    if (!email) router.go("login", {}, {}, { replace: true });
  }, [email]);
  if (!email) return null;
  const resend = async () => {
    // Set before the request, so the button is gone at once and a second click can't send twice; a
    // failure brings it back.
    setResent(true);
    try {
      await rpcSendLoginCode({ email });
    } catch (error) {
      setResent(false);
      void Dialogs.alert({ message: errorText(error) });
    }
  };
  return (
    <div className="appEntryForm">
      <h1>We've emailed you a login code.</h1>
      <p>
        Please check your <b>{email}</b> email and type in the code you received:
      </p>
      <LoginCodeInput email={email} />
      <p role="status">
        {resent ? (
          <>
            Sent another code to {email}. If you don’t receive it, please write{" "}
            <a href={`mailto:${settings.supportEmailAddress}`}>{settings.supportEmailAddress}</a>
          </>
        ) : (
          <>
            Didn't get an email?{" "}
            <button type="button" className="btn-link" onClick={() => void resend()}>
              Resend code
            </button>
            .
          </>
        )}
      </p>
    </div>
  );
});
