import { Dialogs } from "../../../platform/dialogs";
import type { Message } from "../../../platform/dialogs";

export interface AudioIssue {
  message: Message;
  /** The one way out that is offered. */
  action: "reload" | "restart-help" | "dismiss";
}

const labels = {
  reload: "Reload Quaver Mill",
  "restart-help": "Learn how to do this",
  dismiss: "Dismiss",
};

/** Tells why the band can't be heard properly, and offers a way out. */
export function showAudioIssueNotice({ message, action }: AudioIssue): void {
  void Dialogs.open({
    title: "Audio Issue Detected",
    message,
    closeButton: true,
    buttons: [
      {
        label: labels[action],
        style: "primary btn-block",
        onClick() {
          if (action === "reload") location.reload();
          if (action === "restart-help") location.assign("/help/restart-ios");
        },
      },
    ],
  });
}
