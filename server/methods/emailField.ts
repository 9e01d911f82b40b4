/*
 * Zod fields for an email address and a person's names; trimming precedes the length checks, so a
 * first name of blanks is refused as empty.
 */
import { z } from "zod";

/** Addresses are compared trimmed and in lower case. */
export const emailField = z
  .string()
  .trim()
  .toLowerCase()
  .max(200)
  .regex(/^[^\s@<>,;:"()[\]\\]+@[^\s@<>,;:"()[\]\\]+$/)
  .meta({ title: "Email address" });

const nameField = z.string().trim().max(100);

export const nameFields = {
  firstName: nameField.min(1).meta({ title: "First name" }),
  lastName: nameField
    .nullish()
    .transform((name) => name ?? "")
    .meta({ title: "Last name" }),
};
