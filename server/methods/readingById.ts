import type { z } from "zod";
import type { MethodContext } from "./MethodContext";
import { method } from "./method";

/** A method that gives everybody who knows an id what it names. Signed out, only so often: ids could be tried. */
export function readingById<Argument extends z.ZodType>(
  name: string,
  argument: Argument,
  run: (context: MethodContext, argument: z.output<Argument>) => unknown,
): void {
  method(name, argument, (context, value) => {
    if (!context.visitor) context.limits.use("signedOutReading", context.source);
    return run(context, value);
  });
}
