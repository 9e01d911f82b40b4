export interface LinkOnProvider {
  url: string;
  title: string;
  artistName: string;
  /** Videos only. */
  channelName?: string;
  thumbnailUrl?: string;
}

/** What the server finds out about an address that a user wants to link to. */
export interface LinkDescription {
  url: string;
  title: string;
  artist?: string;
  /** The same music on each platform that has it. */
  providers?: Record<string, LinkOnProvider>;
  /** The platform of the address itself. */
  originalProvider?: string;
}
