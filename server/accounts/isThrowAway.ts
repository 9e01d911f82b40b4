import { readFileSync } from "node:fs";
import path from "node:path";

const domains = new Set(
  readFileSync(path.join(import.meta.dirname, "throwAwayDomains.txt"), "utf8")
    .split("\n")
    .filter(Boolean),
);

/** Whether the address is of a service that gives away mailboxes for minutes; sub-domains count too. */
export function isThrowAway(email: string): boolean {
  const labels = email.slice(email.lastIndexOf("@") + 1).split(".");
  return labels.some((_label, start) => domains.has(labels.slice(start).join(".")));
}
