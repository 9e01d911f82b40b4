/*
 * Tells the visitor that the page doesn't exist and offers one way on: the song index for those
 * signed in, the home page for others.
 */
import { authenticated } from "../../../imports/user/signedInUser";
import { view } from "../../../platform/views";

export const NotFound = view(() => (
  <main className="notFound-page">
    <h1>404 – Not Found{"\u00a0"}🤔</h1>
    {authenticated() ? (
      <a className="btn btn-primary btn-lg" href="/app" data-atcl="NotFound.GoToSongIndex">
        Go to the song index
      </a>
    ) : (
      <a className="btn btn-primary btn-lg" href="/" data-atcl="NotFound.GoToHomePage">
        Go to the home page
      </a>
    )}
  </main>
));
