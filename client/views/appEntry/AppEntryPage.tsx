/*
 * Chooses the form for the current route and puts it between a fixed header and footer. The route
 * name picks an entry of appEntrySubpages, and the chosen template gets the redirect and the
 * signup flag as its data. The footer also offers logging out when the current user has an email
 * address.
 */
import { useState } from "react";
import { logout } from "../../../imports/user/logout";
import { Account } from "../../../platform/connection";
import { router } from "../../../platform/router";
import { settings } from "../../../platform/settings";
import { Template, view } from "../../../platform/views";
import { AppEntryHeader } from "./AppEntryHeader";

/**
 * The keys are route names. Login and signup share one template and differ only in the flag, which
 * is undefined for the other steps. A new step needs an entry here to show anything in the middle
 * of the page.
 */
const appEntrySubpages: Record<string, { template: string; signup?: true }> = {
  login: { template: "appEntryEmailPasswordForm" },
  signup: { template: "appEntryEmailPasswordForm", signup: true },
  "login-code": { template: "appEntryCodeForm" },
  "login-name": { template: "appEntryNameForm" },
  "forgot-password": { template: "forgotPasswordForm" },
  "forgot-password-sent": { template: "forgotPasswordSent" },
  "reset-password": { template: "resetPasswordForm" },
  "desktop-login": { template: "desktopLogin" },
  "desktop-sso-complete": { template: "desktopSSOComplete" },
};

/** One page for all steps of signing in, signing up and resetting a password; only its middle changes. */
export const AppEntryPage = view(() => {
  // As it stood when the page came: the later steps' addresses don't carry it.
  const [redirect] = useState(() => router.current()?.query.redirect ?? null);
  // A route without an entry gives undefined, which leaves the middle empty but keeps header and
  // footer.
  const subpage = appEntrySubpages[router.routeName() ?? ""];
  // Each link of the chain may be absent, as when nobody is signed in; the footer's last paragraph
  // is then left out.
  const email = Account.user("emails")?.emails?.[0]?.address;
  return (
    <div className="appEntryPage">
      <AppEntryHeader />
      <main className="appEntryPage-main">
        {subpage && <Template name={subpage.template} data={{ redirect, signup: subpage.signup }} />}
      </main>
      <footer className="appEntryPage-footer">
        <p>
          <a href="/privacy" className="js-global-openPolicy" data-policy="privacy">
            Privacy Policy
          </a>{" "}
          –{" "}
          <a href="/terms" className="js-global-openPolicy" data-policy="terms">
            Terms of Use
          </a>
        </p>
        <p>
          <a href={`mailto:${settings.supportEmailAddress}`}>Contact Support</a>
        </p>
        {email && (
          <p>
            You are logged in with {email}
            <br />
            <button type="button" className="btn-link" onClick={() => void logout()}>
              Log Out
            </button>
          </p>
        )}
      </footer>
    </div>
  );
});
