/** A page of this site to go on to after signing in; anything else leads to the library. */
export function safeInternalPath(path: unknown): string {
  // Browsers read "\" as "/" and skip tabs and line breaks, so "/\t/host" is another site too.
  return typeof path === "string" && /^\/(?![/\\])[^\t\n\r]*$/.test(path) ? path : "/app";
}

/** The address of a web page, or nothing: other schemes can run scripts or read files. */
export function safeExternalUrl(address: unknown): string | undefined {
  if (typeof address !== "string" || !URL.canParse(address)) return undefined;
  const { protocol } = new URL(address);
  return protocol === "https:" || protocol === "http:" ? address : undefined;
}
