import type { ReactNode } from "react";
import type { Message } from "../../../platform/dialogs";
import { MessageText } from "../../../platform/views";

/** Why a form was refused, over its fields. */
export function ErrorBox({ message }: { message: Message }): ReactNode {
  if (!message) return null;
  return (
    <div className="alert alert-danger" role="alert">
      <MessageText message={message} />
    </div>
  );
}
