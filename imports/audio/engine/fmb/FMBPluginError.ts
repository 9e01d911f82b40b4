/** A failure that the native plug-in tells in words. Others are handed on as they come. */
export class FMBPluginError extends Error {
  override readonly name = "FMBPluginError";

  static from(error: unknown): unknown {
    return typeof error === "string" ? new FMBPluginError(error) : error;
  }

  /** Errors are looked at as JSON, in which they would lose their message. */
  toJSON(): { message: string } {
    return { message: this.message };
  }
}
