import { MethodError } from "../../types/MethodError";
import type { Services } from "../Services";
import type { Mail } from "./Mailer";

/** Sends the mail; when that fails, takes back what it was about and tells the user. */
export async function mailOut(
  { mailer, store, log }: Pick<Services, "mailer" | "store" | "log">,
  mail: Mail,
  takeBack?: () => void,
): Promise<void> {
  try {
    await mailer.send(mail);
  } catch (error) {
    // The cause may name the address, so only its code is written down.
    log.info("mail failed", { kind: mail.kind, code: (error as { code?: string }).code });
    if (takeBack) store.change(takeBack);
    throw new MethodError("mail-failed", "The email couldn’t be sent. Please try again in a few minutes.");
  }
}
