/** What a refused method call fails with: a code for programs, a sentence for people. */
export class MethodError extends Error {
  constructor(
    readonly error: string,
    readonly reason: string,
  ) {
    super(reason);
    this.name = "MethodError";
  }
}
