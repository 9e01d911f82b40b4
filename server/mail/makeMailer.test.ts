/*
 * Tests both kinds of mailer with one awkward mail: the one that writes files, in a fresh folder
 * for each test, and the one that speaks SMTP, against a tiny server made here.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { createServer, type AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { systemClock } from "../Clock";
import { readSettings } from "../settings";
import { makeMailer } from "./makeMailer";
import type { Mail } from "./Mailer";

/**
 * If its line break survived, the subject would add a `Bcc` header. A line with a single dot would
 * end the message early in SMTP.
 */
const mail: Mail = {
  kind: "support",
  to: "help@example.org",
  replyTo: "ann@example.org",
  subject: "Hello\r\nBcc: everybody@example.org",
  text: "It squeaks.\n.\nReally.",
};

let folder: string;
beforeEach(() => void (folder = mkdtempSync(path.join(tmpdir(), "quaver-mill-"))));
afterEach(() => rmSync(folder, { recursive: true }));

test("without a mail server each mail becomes a file, and the console names only the file", async () => {
  const log = vi.spyOn(console, "log").mockImplementation(() => {});
  // The clock stands still at 0, so both mails fall into the same millisecond and must still get
  // separate files.
  const mailer = makeMailer(readSettings({ DATA_DIR: folder }), { now: () => 0 });
  await mailer.send(mail);
  await mailer.send({ ...mail, text: "Second" });
  const outbox = path.join(folder, "outbox");
  // The second name has an extra "-" where the first has a space. A space sorts before "-", so the
  // order is that of sending.
  const [first, second] = readdirSync(outbox).sort();
  expect(readFileSync(path.join(outbox, first!), "utf8").split("\n")).toEqual([
    "From: support@example.org",
    "To: help@example.org",
    "Reply-To: ann@example.org",
    "Subject: Hello Bcc: everybody@example.org",
    "",
    ...mail.text.split("\n"),
    "",
  ]);
  expect(readFileSync(path.join(outbox, second!), "utf8")).toContain("Second");
  expect(log.mock.calls.flat().join()).not.toContain("@");
  log.mockRestore();
});

test("with a mail server each mail goes there, and a refusal is an error", async () => {
  let received = "";
  let refuses = false;
  // Knows just enough SMTP for one mail: it greets, agrees to each command, and after `DATA`
  // collects text until the closing dot.
  const smtp = createServer((socket) => {
    let inText = false;
    socket.write("220 ready\r\n");
    socket.on("data", (data) => {
      const text = String(data);
      received += text;
      if (inText) {
        // The message may come in several pieces, so its end is looked for in all that was
        // received, not in the last piece.
        if (!received.endsWith("\r\n.\r\n")) return;
        inText = false;
        socket.write("250 taken\r\n");
      } else if (text.startsWith("DATA")) {
        inText = true;
        socket.write("354 go on\r\n");
      } else if (text.startsWith("RCPT") && refuses) socket.write("550 unknown\r\n");
      else socket.write("250 fine\r\n");
    });
    // An `error` event that nobody listens to would be thrown and break the test run.
    socket.on("error", () => {});
  });
  await new Promise<void>((resolve) => smtp.listen(0, "localhost", resolve));
  const { port } = smtp.address() as AddressInfo;
  const settings = readSettings({ DATA_DIR: folder, SMTP_URL: `smtp://localhost:${port}` });
  const mailer = makeMailer(settings, systemClock);
  await mailer.send(mail);
  expect(received).toContain("RCPT TO:<help@example.org>");
  expect(received).toMatch(/^From: Quaver Mill <support@example.org>\r$/m);
  expect(received).not.toMatch(/^Bcc/m);
  // SMTP doubles a dot at the start of a line, so the lone dot travels as two.
  expect(received).toContain("It squeaks.\r\n..\r\nReally.");
  refuses = true;
  await expect(mailer.send(mail)).rejects.toThrow("550");
  smtp.close();
});
