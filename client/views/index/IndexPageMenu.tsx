import { useEffect } from "react";
import { logout } from "../../../imports/user/logout";
import { fullName } from "../../../imports/lib/names";
import { Account } from "../../../platform/connection";
import { Modal } from "../../../platform/dialogs";
import { view } from "../../../platform/views";

export const IndexPageMenu = view(({ setTitle }: { setTitle(title: string): void }) => {
  useEffect(() => setTitle("Quaver Mill"), [setTitle]);
  const user = Account.user("profile", "emails");
  return (
    <nav className="mainMenu" aria-label="Main menu">
      <p className="mainMenu-user">
        <b>{fullName(user?.profile?.firstName, user?.profile?.lastName)}</b>
        <br />
        {user?.emails?.[0]?.address}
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
