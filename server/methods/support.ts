/*
 * Mails messages from two forms to the support address. One takes the sender from the caller's
 * account, the other a name and address as typed. Both use up the "mail" limit before they send,
 * counted by user id in the first and by source in the second. The mail's text is the message, a
 * line of two dashes and the facts that lines writes out.
 */
import { z } from "zod";
import { mailOut } from "../mail/mailOut";
import { emailField } from "./emailField";
import { method } from "./method";

const message = z.string().max(50_000).meta({ title: "Message" });
/**
 * Flat values only: lines turns them into text, and a nested object would come out as [object
 * Object].
 */
const DiagnosticInfo = z.record(
  z.string().max(50),
  z.union([z.string().max(500), z.boolean(), z.number(), z.null()]),
);

method(
  "sendMessageToSupport",
  z.object({
    subject: z.string().max(500).nullish(),
    body: message,
    diagnosticInfo: DiagnosticInfo.nullish(),
  }),
  async (context, { subject, body, diagnosticInfo }) => {
    const { user, limits, settings } = context;
    limits.use("mail", user._id);
    const { address } = user.emails[0]!;
    const facts = {
      name: `${user.profile.firstName} ${user.profile.lastName}`.trim(),
      address,
      "user id": user._id,
      ...diagnosticInfo,
    };
    // A subject of nothing but spaces trims to an empty string, which is why the fallback uses ||
    // and not ??.
    await mailOut(context, {
      kind: "support",
      to: settings.supportEmail,
      replyTo: address,
      subject: subject?.trim() || "Message from the contact form",
      text: `${body}\n\n--\n${lines(facts)}`,
    });
  },
  { outside: true },
);

method(
  "sendPartingFeedback",
  z.object({ name: z.string().max(200).nullish(), email: z.string().max(200).nullish(), message }),
  async (context, feedback) => {
    const { limits, settings, source } = context;
    limits.use("mail", source);
    // For a malformed address safeParse gives no data, so the mail goes out without a replyTo
    // instead of failing. What was typed still appears in the text.
    await mailOut(context, {
      kind: "feedback",
      to: settings.supportEmail,
      // Anybody can write anything here, so it must at least be an address.
      replyTo: emailField.safeParse(feedback.email).data,
      subject: "Parting feedback",
      text: `${feedback.message}\n\n--\n${lines({ name: feedback.name, address: feedback.email })}`,
    });
  },
  { outside: true },
);

/**
 * Leaves out null, undefined and empty strings but keeps false and 0: a name of "" and a flag of
 * false give the flag's line alone.
 */
function lines(facts: Record<string, unknown>): string {
  return Object.entries(facts)
    .filter(([, value]) => value != null && value !== "")
    .map(([name, value]) => `${name}: ${value}`)
    .join("\n");
}
