/*
 * Turns an unknown value into either a cleaned record or one sentence for the user. Zod calls
 * `sentence` for an issue, which picks the wording, while `labelAt` follows the issue's path down
 * the schema to find the label.
 */
import { z } from "zod";

export type CheckedRecord<T> = { value: T; refusal?: undefined } | { refusal: string };

/**
 * Cleans and checks a record. One broken rule refuses the whole of it, with a sentence for the user that
 * names the field by its label: the schema's `title`, else the field's own name in words.
 */
export function checkRecord<Schema extends z.ZodType>(
  schema: Schema,
  value: unknown,
): CheckedRecord<z.output<Schema>> {
  const result = schema.safeParse(value, { error: (issue) => sentence(schema, issue) });
  // Issues come in the order of the schema's fields, so the first broken field is the one
  // reported.
  return result.success ? { value: result.data } : { refusal: result.error.issues[0]!.message };
}

function sentence(schema: z.ZodType, issue: z.core.$ZodRawIssue): string {
  const label = labelAt(schema, issue.path ?? []);
  // Must come first: a missing value would otherwise fall through to "is not valid". It also
  // covers the empty string that breaks a `min(1)`.
  if (issue.input === undefined || issue.input === null || issue.input === "") return `${label} is required`;
  if (issue.code === "too_big") {
    if (issue.origin === "string") return `${label} can have ${issue.maximum} characters at most`;
    if (issue.origin === "array") return `${label} can have ${issue.maximum} entries at most`;
    return `${label} can be ${issue.maximum} at most`;
  }
  if (issue.code === "too_small" && issue.origin === "number")
    return `${label} must be ${issue.minimum} at least`;
  return `${label} is not valid`;
}

/**
 * For the path `medleySongs`, 0, `name` the label goes from "Medley songs", which the index leaves
 * alone, to "Song name".
 */
function labelAt(schema: z.ZodType, path: readonly PropertyKey[]): string {
  let current: z.core.$ZodType | undefined = schema;
  let label = titleOf(current) ?? "The request";
  for (const key of path) {
    const holder: z.core.$ZodType | undefined = current && withoutWrappers(current);
    if (holder instanceof z.ZodArray) current = holder.element;
    else current = holder instanceof z.ZodObject ? holder.shape[key as string] : undefined;
    const title = current && titleOf(current);
    if (title) label = title;
    else if (typeof key === "string") label = inWords(key);
  }
  return label;
}

function titleOf(schema: z.core.$ZodType): string | undefined {
  // The outer schema is asked first: `sections` has its title on the pipe itself, `tpm` has it
  // beneath `optional()`.
  return z.globalRegistry.get(schema)?.title ?? z.globalRegistry.get(withoutWrappers(schema))?.title;
}

function withoutWrappers(schema: z.core.$ZodType): z.core.$ZodType {
  if (schema instanceof z.ZodOptional || schema instanceof z.ZodNullable)
    return withoutWrappers(schema.unwrap());
  // `preprocess` puts its transform in front, so the real schema is `out`; `.transform()` puts it
  // behind, so the schema is `in`.
  if (schema instanceof z.ZodPipe)
    return withoutWrappers(schema.in instanceof z.ZodTransform ? schema.out : schema.in);
  return schema;
}

/** "createdAt" becomes "Created at". */
function inWords(name: string): string {
  const words = name.replace(/^_/, "").replace(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);
  return words.charAt(0).toUpperCase() + words.slice(1);
}
