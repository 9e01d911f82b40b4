/*
 * Confirms that a reset link was mailed, naming the address that the requesting form left in
 * entryStore. If none is there, the sentence says "your email" instead. The web mail button is
 * left out in the phone app.
 */
import { device } from "../../../platform/device";
import { view } from "../../../platform/views";
import { entryStore } from "./entryStore";
import { Envelope } from "./Envelope";
import { WebEmailButton } from "./WebEmailButton";

export const ForgotPasswordSent = view(() => (
  <div className="appEntryForm is-centered">
    <Envelope />
    <h1>Check your inbox...</h1>
    <p>
      We sent a password reset link to <b>{entryStore.inbox() ?? "your email"}</b>.
    </p>
    {!device().isPhoneApp && <WebEmailButton />}
    <p className="text-muted">
      (If you don’t see the email after a minute or two, please check your spam folder or{" "}
      <a href="/forgot-password">try again</a>.)
    </p>
  </div>
));
