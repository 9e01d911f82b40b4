/** Services whose pages the server reads or frames for the client; sub-domains count too. */
export const referenceHosts = {
  soundcloud: "soundcloud.com",
  toneway: "toneway.com",
  bluegrasslyrics: "bluegrasslyrics.com",
  bluegrassnet: "bluegrassnet.com",
};

/** Compares the whole host name, so that no look-alike passes. */
export function isOnHost(url: string, host: string): boolean {
  if (!URL.canParse(url)) return false;
  const { protocol, hostname } = new URL(url);
  return /^https?:$/.test(protocol) && (hostname === host || hostname.endsWith(`.${host}`));
}
