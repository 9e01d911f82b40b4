/*
 * Shows who is signed in, with links to the library and to setting a password, and a button to log
 * out. It is the content of the side panel that IndexPage opens, and the library link also hides
 * that panel.
 */
import { useEffect } from "react";
import { logout } from "../../../imports/user/logout";
import { userName } from "../../../imports/user/signedInUser";
import { Account } from "../../../platform/connection";
import { Modal } from "../../../platform/dialogs";
import { view } from "../../../platform/views";

export const IndexPageMenu = view(({ setTitle }: { setTitle(title: string): void }) => {
  // Done in an effect because rendering mustn't change anything outside itself.
  useEffect(() => setTitle("Quaver Mill"), [setTitle]);
  return (
    <nav className="mainMenu" aria-label="Main menu">
      <p className="mainMenu-user">
        <b>{userName()}</b>
        <br />
        {Account.user("emails")?.emails?.[0]?.address}
      </p>
      <a href="/app" onClick={() => Modal.hide("sidePanel")}>
        Song library
      </a>
      <a href="/forgot-password">Set a password</a>
      <button type="button" onClick={() => void logout()}>
        Log Out
      </button>
    </nav>
  );
});
