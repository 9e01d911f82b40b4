/*
 * Turns the text a page sent into a checked message: it is parsed as dated JSON, then matched
 * against the one schema that its `t` selects.
 */
import { z } from "zod";
import { fromDatedJson } from "../../types/datedJson";
import type { PageMessage } from "../../types/DataMessages";

const number = z.number().int().nonnegative();
const name = z.string().max(100);

const Message = z.discriminatedUnion("t", [
  z.object({
    t: z.literal("hello"),
    v: number,
    client: z.string().min(8).max(100),
    token: z.string().max(200).optional(),
  }),
  z.object({ t: z.literal("sub"), id: number.min(1), name }),
  z.object({ t: z.literal("unsub"), id: number.min(1) }),
  z.object({ t: z.literal("call"), id: number, m: name, a: z.unknown().optional() }),
  z.object({ t: z.literal("pong") }),
]);

/** Gives nothing for what is no message of a page. */
export function readPageMessage(text: string): PageMessage | undefined {
  let value: unknown;
  try {
    value = fromDatedJson(text);
  } catch {
    return undefined;
  }
  // `data` is undefined after a failed check, so callers cannot tell broken JSON from a wrong
  // field.
  return Message.safeParse(value).data;
}
