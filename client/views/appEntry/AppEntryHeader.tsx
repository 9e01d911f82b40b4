/*
 * Draws the header over the sign-in steps, with a Back button outside the desktop shell and a
 * brand link. Back looks first in a fixed table of parent steps, then at the previous page, and
 * last falls back to the root.
 */
import { device } from "../../../platform/device";
import { router } from "../../../platform/router";
import { view } from "../../../platform/views";

/** The step before each step; from the others Back goes to where the visitor came from. */
const parents: Record<string, string> = {
  "login-code": "login",
  "login-name": "login-code",
  "forgot-password": "login",
  "forgot-password-sent": "forgot-password",
  "reset-password": "login",
  "desktop-sso-complete": "landing-page",
};

function goBack(): void {
  const parent = parents[router.current()?.name ?? ""];
  const before = router.previous();
  if (parent) return router.go(parent);
  // A previous page that is itself a step doesn't count as where the visitor came from. After
  // going from signup to login, Back leads to "/" and not to signup, so the two can't bounce
  // between each other.
  const isStep =
    before?.name !== undefined && (before.name in parents || /^(login|signup)$/.test(before.name));
  if (before && !isStep) router.go(before.path, {}, before.query);
  else router.go("/");
}

export const AppEntryHeader = view(() => {
  // Searches the whole address, path and query included; a match on "beta" shows BETA beside the
  // brand.
  const release = /alpha|beta/.exec(location.href)?.[0].toUpperCase();
  return (
    <header className="appEntryHeader">
      {!device().isDesktopShell && (
        <button type="button" className="appEntryHeader-back" aria-label="Back" onClick={goBack}>
          <i className={`qmi qmi-${device().isIOS ? "chevron-left" : "arrow-left"}`} aria-hidden />
          <span>Back</span>
        </button>
      )}
      <a href="/" className="appEntryHeader-brand" aria-label="Quaver Mill">
        <svg viewBox="0 0 4642 781" aria-hidden>
          <use href="#qmBrandType" />
        </svg>
        {release && <small>{release}</small>}
      </a>
    </header>
  );
});
