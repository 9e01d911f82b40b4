import type { z } from "zod";
import { MethodError } from "../../types/MethodError";
import { checkRecord } from "../../types/schemas/checkRecord";

/** The record as its schema cleans it; refuses the call when a rule is broken. */
export function checked<Schema extends z.ZodType>(schema: Schema, record: unknown): z.output<Schema> {
  const result = checkRecord(schema, record);
  if (result.refusal !== undefined) throw new MethodError("bad-request", result.refusal);
  return result.value;
}
