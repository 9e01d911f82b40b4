/*
 * Signs the user out by one of two ways, depending on the connection, and then goes to the landing
 * page. A failed sign-out on the server and a refused question both return early, so the farewell
 * and the change of page follow only a completed sign-out.
 */
import { Account, connection } from "../../platform/connection";
import { Dialogs, ToastAlert } from "../../platform/dialogs";
import { nonreactive } from "../../platform/reactive";
import { Reports } from "../../platform/reports";
import { router } from "../../platform/router";
import { errorText } from "../lib/errorText";

/** Signs out; without a connection on this device only, after asking. */
export async function logout(): Promise<void> {
  // Asked once: a connection that comes back during the question does not change the way taken.
  if (nonreactive(() => connection.connected())) {
    try {
      await Account.signOut();
    } catch (error) {
      ToastAlert.alert(errorText(error), "warning");
      Reports.exception(error);
      return;
    }
  } else {
    const isSure = await Dialogs.confirm({
      message: "Are you sure? You won't be able to log back in until you go back online.",
      small: true,
      buttons: [
        { label: "Log out", style: "danger" },
        { label: "Cancel", style: "secondary" },
      ],
    });
    if (!isSure) return;
    Account.signOutHere();
  }
  ToastAlert.alert("You are now logged out. Come back soon!", "success", "growl-top-left");
  router.go("landing-page");
}
