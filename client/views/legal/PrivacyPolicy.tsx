/*
 * Renders the informal summary of the privacy policy. The contact address and the signature come
 * from the settings, while the promises and the date of the last update are written here and have
 * to be changed by hand. Both links to the complete text go through CompletePolicyLink.
 */
import type { ReactNode } from "react";
import { settings } from "../../../platform/settings";

/**
 * The class is what PrivacyText's click handler looks for to load the complete text in place.
 * Without it, a click would simply follow the link to /privacy. Keep the two names the same.
 */
function CompletePolicyLink({ children }: { children: string }): ReactNode {
  return (
    <a href="/privacy" className="js-showCompletePolicy">
      {children}
    </a>
  );
}

/** The policy in short and plain words. */
export default function PrivacyPolicy(): ReactNode {
  // The explicit {" "} pieces matter: JSX drops the whitespace at a line break, and the link would
  // stick to the word before it.
  return (
    <div className="legalText">
      <p>
        <i>
          This is an informal summary, not a legal document. It doesn’t replace{" "}
          <CompletePolicyLink>the complete privacy policy</CompletePolicyLink>.
        </i>
      </p>
      <p>
        We made Quaver Mill to help people play music, and we treat your data as we want ours to be treated.
      </p>
      <ol>
        <li>We keep only what the application needs to work.</li>
        <li>We never sell it, and we show no advertising.</li>
        <li>What you write, such as your songs and notes, is yours.</li>
        <li>When you delete your account, your personal data goes with it.</li>
      </ol>
      <p>Ask us anything about it, or have your data sent to you or removed.</p>
      <p>
        Write to <a href={`mailto:${settings.supportEmailAddress}`}>{settings.supportEmailAddress}</a>.
      </p>
      <p>The people of {settings.rightsHolder}</p>
      <h3>What we keep</h3>
      <p>
        When you sign up we ask for your name, which is how the application addresses you, and your e-mail
        address, with which you sign in.
      </p>
      <h3>E-mails</h3>
      <p>You get those you ask for: login codes, links to set a password, answers to your questions.</p>
      <h3>Usage statistics and error reports</h3>
      <p>
        Where this site has them turned on, they tell which features are used and what went wrong. They hold
        your user id, your name and your e-mail address, so that we can help you.
      </p>
      <hr />
      <p>
        This summary doesn’t replace the complete policy.{" "}
        <CompletePolicyLink>Read the complete privacy policy</CompletePolicyLink>.
      </p>
      <p className="text-muted">Last updated December 22, 2026</p>
    </div>
  );
}
