import type { NativeCommand } from "..";

export interface FakeOptions {
  /** Errors by command; each fails as long as it stands here. */
  failures?: Record<string, unknown>;
  /** Milliseconds before every answer. */
  delay?: number;
}

/** What a stand-in was told, in order. */
export type Calls = [command: string, argument: unknown][];

/** A native command that records its calls, then answers with what `run` returns, or fails as it throws. */
export function fakeCommand(
  command: string,
  calls: Calls,
  options: FakeOptions,
  run: (argument: unknown) => unknown,
): NativeCommand {
  return (argument, succeed, fail) => {
    calls.push([command, argument]);
    setTimeout(() => {
      const failure = options.failures?.[command];
      if (failure !== undefined) return fail?.(failure);
      let answer: unknown;
      try {
        answer = run(argument);
      } catch (error) {
        return fail?.((error as Error).message);
      }
      succeed?.(answer);
    }, options.delay ?? 0);
  };
}
