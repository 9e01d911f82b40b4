/*
 * Takes a login code in one field and acts on it without a submit button. Both typing and pasting
 * go through take, which cleans the text and starts check once four digits are there. An address
 * with an account is signed in, and one without goes on to the name step. A failed check shows an
 * alert and then opens the field again.
 */
import { useEffect, useRef, useState } from "react";
import type { ReactNode } from "react";
import { errorText } from "../../../imports/lib/errorText";
import { rpcCheckLoginCode } from "../../../imports/methods/accounts";
import { Account } from "../../../platform/connection";
import { Dialogs } from "../../../platform/dialogs";
import { router } from "../../../platform/router";
import { entryStore } from "./entryStore";

const codeLength = 4;

/** Asks the server as soon as the code is complete, however it came in: typed, pasted or filled in by the phone. */
export function LoginCodeInput({ email }: { email: string }): ReactNode {
  const [code, setCode] = useState("");
  const [checking, setChecking] = useState(false);
  const field = useRef<HTMLInputElement>(null);
  // Focuses the field at the start and after a failed check; the field is disabled while checking
  // and can't hold the focus then.
  useEffect(() => {
    if (!checking) field.current?.focus();
  }, [checking]);

  const check = async (complete: string) => {
    setChecking(true);
    try {
      const { userId } = await rpcCheckLoginCode({ email, code: complete });
      // No user means that the code was accepted but the address has no account yet. The code is
      // kept because the name step needs it to create one.
      if (!userId) {
        entryStore.setAcceptedCode(complete);
        return router.go("login-name");
      }
      await Account.signIn({ email, code: complete });
      entryStore.noteCodeUse();
      // Replaces the history entry, so Back from the app doesn't return to a used code.
      router.go("/app", {}, {}, { replace: true });
    } catch (error) {
      // The field stays disabled until the alert's promise settles, and only then is it enabled
      // and focused.
      await Dialogs.alert({ message: errorText(error) });
      setChecking(false);
    }
  };
  const take = (text: string) => {
    // Drops everything but digits and cuts the rest to length: "12-34 5" becomes "1234".
    const digits = text.replace(/\D/g, "").slice(0, codeLength);
    setCode(digits);
    // A refused code is sent again only after something was typed.
    if (digits.length === codeLength && digits !== code && !checking) void check(digits);
  };
  return (
    <div className="loginCodeInput">
      <input
        ref={field}
        id="loginCode"
        className="form-control"
        type="tel"
        inputMode="numeric"
        pattern="[0-9]*"
        autoComplete="one-time-code"
        aria-label="Login code"
        placeholder="____"
        value={code}
        disabled={checking}
        onChange={({ currentTarget }) => take(currentTarget.value)}
        onPaste={(event) => {
          // Keeps the browser from inserting the text as well. The pasted text replaces the whole
          // field, wherever the cursor was.
          event.preventDefault();
          take(event.clipboardData.getData("text"));
        }}
        onFocus={({ currentTarget }) => currentTarget.select()}
      />
    </div>
  );
}
