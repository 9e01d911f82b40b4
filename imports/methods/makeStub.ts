import { connection } from "../../platform/connection";

/** Calls a server method. A call cut off by a lost connection is sent again after reconnecting. */
export interface MethodStub<Argument, Result> {
  (argument: Argument): Promise<Result>;
  readonly config: { readonly name: string };
}

export function makeStub<Argument = void, Result = void>(name: string): MethodStub<Argument, Result> {
  const stub = (argument: Argument) => connection.call(name, argument) as Promise<Result>;
  return Object.assign(stub, { config: { name } });
}
