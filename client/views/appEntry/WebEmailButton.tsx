/*
 * Links to the webmail site that findWebmail derives from the address in entryStore, and renders
 * nothing when it finds none. After a click on the signup-verify route, it adds a hint that this
 * tab can be closed.
 */
import { useState } from "react";
import { router } from "../../../platform/router";
import { view } from "../../../platform/views";
import { entryStore } from "./entryStore";
import { findWebmail } from "./webmailProviders";

/** Opens the visitor's webmail, where it is known. */
export const WebEmailButton = view(() => {
  // Looked up once, on mounting; an address stored later doesn't change the button.
  const [webmail] = useState(() => findWebmail(entryStore.inbox()));
  const [clicked, setClicked] = useState(false);
  // Must stay below both useState calls, because React needs the same hooks on each render.
  if (!webmail) return null;
  return (
    <>
      <a
        className="btn btn-primary btn-lg js-openWebEmail"
        href={webmail.address}
        target="_blank"
        rel="noreferrer"
        onClick={() => setClicked(true)}
      >
        <i className="qmi qmi-external-link" aria-hidden /> Open {webmail.label}
      </a>
      {clicked && router.routeName() === "signup-verify" && (
        <p className="alert alert-info">
          Once you’ve verified your email, you can go ahead and close this tab.
        </p>
      )}
    </>
  );
});
