export type MailKind = "code" | "reset" | "verification" | "newAddress" | "deletion" | "support" | "feedback";

export interface Mail {
  kind: MailKind;
  to: string;
  subject: string;
  text: string;
  replyTo?: string;
}

export interface Mailer {
  /** Settles once the mail is handed over; fails after 10 seconds. */
  send(mail: Mail): Promise<void>;
}
