/*
 * Holds the two ends of signing in to the desktop app through the system's browser. DesktopLogin
 * asks the shell to open the "log-into-desktop" address outside the app. DesktopSSOComplete is the
 * page in the browser, with a link that calls the app again by its own scheme.
 */
import { useState } from "react";
import { DisableableButton } from "../../../imports/ui/DisableableButton";
import { desktopShell } from "../../../platform/bridges";
import { Reports } from "../../../platform/reports";
import { router } from "../../../platform/router";
import { view } from "../../../platform/views";
import { desktopScheme } from "../../linkRoutes";

const openingMs = 3000;

/** Shown in the desktop shell: signing in happens in the system's browser, which then hands it over. */
export const DesktopLogin = view(() => {
  const [submitting, setSubmitting] = useState(false);
  const openBrowser = async () => {
    setSubmitting(true);
    // The button comes back after 3000 ms whatever happens, as no result of the opening is
    // awaited. Starting the timer before waiting for the shell frees the button even if that wait
    // fails.
    setTimeout(() => setSubmitting(false), openingMs);
    const shell = await desktopShell();
    shell?.openExternal(router.absoluteUrl("log-into-desktop"));
  };
  return (
    <div className="appEntryForm is-centered">
      <h1>Log into Quaver Mill</h1>
      <p>This will open a web browser tab that will log you into Quaver Mill.</p>
      <DisableableButton
        classes="btn btn-primary btn-lg"
        caption="Continue"
        disabled={submitting}
        disabledCaption="Opening browser..."
        onClick={() => void openBrowser().catch(Reports.exception)}
      />
      <p>
        If that doesn’t work, you can also try <a href="/login">this login form</a>.
      </p>
      <p>
        Don’t have an account? <a href="/signup">Sign up here</a>.
      </p>
    </div>
  );
});

/** Shown in the browser once the shell has been called; calls it again when asked. */
export const DesktopSSOComplete = view(() => {
  // The requested address is used only if it starts with desktopScheme. If it is absent or begins
  // otherwise, such as with "https:", the link becomes the scheme followed by "app".
  const asked = router.query("redirectUrl");
  return (
    <div className="appEntryForm is-centered">
      <h1>Desktop Login Successful</h1>
      <a
        className="btn btn-primary btn-lg"
        href={asked?.startsWith(desktopScheme) ? asked : `${desktopScheme}app`}
      >
        Open Quaver Mill App
      </a>
      <p>You can close this browser tab once you've opened the app.</p>
      <a className="btn btn-secondary" href="/app">
        Open Web Version
      </a>
    </div>
  );
});
