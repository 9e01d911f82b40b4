/*
 * Gives the privacy policy and the terms a page each under the public navigation. The privacy text
 * is rendered in place, starting from its summary, while the terms are an outside document in a
 * frame.
 */
import type { ReactNode } from "react";
import { settings } from "../../../platform/settings";
import { LandingPageNav } from "../landing/LandingPageNav";
import { PrivacyText } from "./PrivacyText";

export function PrivacyPage(): ReactNode {
  return (
    <div className="legalPage">
      <LandingPageNav />
      <main className="legalPage-text">
        <PrivacyText heading="Privacy Policy for Quaver Mill" />
      </main>
    </div>
  );
}

export function TermsPage(): ReactNode {
  return (
    <div className="legalPage is-framed">
      <LandingPageNav />
      <iframe src={settings.termsDocumentUrl} title="Terms of Use" className="termsFrame" />
    </div>
  );
}
