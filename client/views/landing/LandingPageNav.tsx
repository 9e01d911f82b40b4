import { Account } from "../../../platform/connection";
import { view } from "../../../platform/views";

/** The bar on top of the public pages. */
export const LandingPageNav = view(() => (
  <header className="landingPage-nav">
    <a href="/" className="landingPage-brand" aria-label="Quaver Mill">
      <svg viewBox="0 0 4642 781" aria-hidden>
        <use href="#qmBrandType" />
      </svg>
    </a>
    <nav aria-label="Main">
      {Account.userId() ? (
        <a href="/app" className="btn btn-primary">
          Open Quaver Mill
        </a>
      ) : (
        <>
          <a href="/login" data-atcl="LandingPage.LogIn">
            Log In
          </a>
          <a href="/signup" className="btn btn-primary" data-atcl="LandingPage.SignUp">
            Sign Up
          </a>
        </>
      )}
    </nav>
  </header>
));
