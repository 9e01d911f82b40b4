/*
 * Recognises Internet Explorer by its user agent and suggests other browsers, with addresses from
 * the settings; elsewhere it renders nothing.
 */
import type { ReactNode } from "react";
import { settings } from "../../../platform/settings";

/** Shown only where the browser lacks what the band needs. */
export function IeNotice(): ReactNode {
  const { userAgent } = navigator;
  // Versions up to 10 say "MSIE ", while version 11 says only "Trident/", so both are tested.
  if (!/MSIE |Trident\//.test(userAgent)) return null;
  const { edge, chrome, firefox } = settings.browserPages;
  const link = (address: string, name: string) => (
    <a href={address}>
      <b>{name}</b>
    </a>
  );
  // Windows 10 gets Edge as the first suggestion, because it is already installed there.
  return (
    <div className="ieNotice">
      <h2>Your web browser is incompatible.</h2>
      <p>
        Please{" "}
        {userAgent.includes("Windows NT 10") ? (
          <>use Windows 10’s built-in {link(edge, "Edge")} browser, or another modern browser like</>
        ) : (
          "switch to a modern browser:"
        )}{" "}
        {link(chrome, "Google\u00a0Chrome")} or {link(firefox, "Mozilla\u00a0Firefox")}.
      </p>
      <p>
        (Unfortunately, we can't support Internet Explorer because it lacks the audio features needed for
        real-time backing track generation.)
      </p>
    </div>
  );
}
