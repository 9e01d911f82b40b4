/*
 * Chooses between two mailers by whether an SMTP address is set. Both send from the support
 * address and flatten the subject to one line. The SMTP one limits how long a caller waits, and
 * the other writes a file and logs only its path.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import path from "node:path";
import { createTransport } from "nodemailer";
import type { Clock } from "../Clock";
import type { Settings } from "../settings";
import type { Mail, Mailer } from "./Mailer";

const mostMs = 10_000;

/** Sends by SMTP where it is set up; otherwise each mail becomes a text file in the outbox folder. */
export function makeMailer(settings: Settings, clock: Clock): Mailer {
  return settings.smtpUrl
    ? smtpMailer(settings.smtpUrl, settings.supportEmail)
    : outboxMailer(path.join(settings.dataFolder, "outbox"), settings.supportEmail, clock);
}

function smtpMailer(url: string, from: string): Mailer {
  // These limits each cover one phase or one silence, so a slow server could stay within them and
  // still take long; `late` limits the whole.
  const transport = createTransport({
    url,
    connectionTimeout: mostMs,
    greetingTimeout: mostMs,
    socketTimeout: mostMs,
  });
  return {
    async send({ to, subject, text, replyTo }) {
      let timer: NodeJS.Timeout | undefined;
      const late = new Promise<never>((_resolve, reject) => {
        timer = setTimeout(() => reject(new Error("The mail server takes too long")), mostMs);
      });
      // Addresses go in as objects because nodemailer parses a string, where a comma would make
      // two recipients out of one.
      const sent = transport.sendMail({
        from: { name: "Quaver Mill", address: from },
        to: { name: "", address: to },
        subject: oneLine(subject),
        text,
        replyTo: replyTo ? { name: "", address: replyTo } : undefined,
      });
      try {
        // Losing the race doesn't cancel `sendMail`: after a timeout the mail may still go out.
        await Promise.race([sent, late]);
      } finally {
        clearTimeout(timer);
        // If `sent` fails after the race is over, nobody else handles it, and Node would report an
        // unhandled rejection.
        sent.catch(() => {});
      }
    },
  };
}

function outboxMailer(folder: string, from: string, clock: Clock): Mailer {
  let last = "";
  return {
    async send({ kind, to, subject, text, replyTo }: Mail) {
      mkdirSync(folder, { recursive: true });
      // Names sort by time; two mails of one millisecond get different ones.
      let name = new Date(clock.now()).toISOString().replace(/[:.]/g, "-");
      // With the clock at 0 the names are `1970-01-01T00-00-00-000Z`, then the same with "-", then
      // with "--": `last` grows by one for each mail of that millisecond.
      if (last.startsWith(name)) name = `${last}-`;
      last = name;
      const file = path.join(folder, `${name} ${kind}.txt`);
      const headers = [`From: ${from}`, `To: ${to}`, ...(replyTo ? [`Reply-To: ${replyTo}`] : [])];
      writeFileSync(file, [...headers, `Subject: ${oneLine(subject)}`, "", text, ""].join("\n"));
      console.log(`Mail written to ${file}`);
    },
  };
}

function oneLine(text: string): string {
  // A run such as "\r\n" becomes one space. A break left in the subject would start a new header
  // line.
  return text.replace(/[\r\n]+/g, " ");
}
