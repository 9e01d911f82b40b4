/** The music platforms that a reference can offer links to. */
export const providerInfo = {
  youtube: { order: 0, name: "YouTube" },
  spotify: { order: 1, name: "Spotify" },
  appleMusic: { order: 2, name: "Apple Music" },
  itunes: { order: 3, name: "iTunes" },
  google: { order: 4, name: "Google Play Music" },
  soundcloud: { order: 5, name: "SoundCloud" },
  amazonMusic: { order: 6, name: "Amazon Music" },
} as const;

export type MusicProvider = keyof typeof providerInfo;
