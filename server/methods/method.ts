import { z } from "zod";
import type { MethodContext } from "./MethodContext";

export interface Method {
  name: string;
  argument: z.ZodType;
  run(context: MethodContext, argument: any): unknown;
  /** Waits for mail or for other sites: the page's next call need not wait for it. */
  outside: boolean;
  /** The answer holds a token: it is remembered for resending, but never written down. */
  secret: boolean;
  /** Changes reach the calling page after the answer, so that it can leave before its user is gone. */
  answersFirst: boolean;
}

type Options = Partial<Pick<Method, "outside" | "secret" | "answersFirst">>;

type Run<Argument extends z.ZodType, Answer> = (
  context: MethodContext,
  argument: z.output<Argument>,
) => Answer;

/** Some pages send an empty record, or null, where a method takes nothing. */
export const noArgument = z.unknown().transform(() => undefined);

export const methods = new Map<string, Method>();

/** A method that pages may call. It may return a promise. Sent again after a lost connection, it runs again. */
export function method<Argument extends z.ZodType>(
  name: string,
  argument: Argument,
  run: Run<Argument, unknown>,
  options: Options = {},
): void {
  if (methods.has(name)) throw new Error(`Two methods are called "${name}"`);
  methods.set(name, { name, argument, run, outside: false, secret: false, answersFirst: false, ...options });
}

/**
 * A method that writes. It runs in one transaction, which also keeps its answer: however often a page
 * sends the call, it is done once. When it throws, nothing is written.
 */
export function writingMethod<Argument extends z.ZodType>(
  name: string,
  argument: Argument,
  run: Run<Argument, unknown>,
): void {
  method(name, argument, (context, value) => context.answerOnce(() => run(context, value)));
}
