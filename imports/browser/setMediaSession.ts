/** What the buttons of the lock screen and the media keys do. */
export interface MediaActions {
  play(): void;
  stop(): void;
  /** Beats per minute; nothing while no single song is loaded. */
  adjustTempo(step: number): void;
}

const tempoStep = 5;

/** Shows what is loaded on the lock screen, where the platform does that; without a title it clears it. */
export function setMediaSession(title: string | undefined, actions: MediaActions): void {
  const session = navigator.mediaSession as MediaSession | undefined;
  if (!session) return;
  session.setActionHandler("play", () => actions.play());
  session.setActionHandler("pause", () => actions.stop());
  session.setActionHandler("seekbackward", () => actions.adjustTempo(-tempoStep));
  session.setActionHandler("seekforward", () => actions.adjustTempo(tempoStep));
  session.metadata = title
    ? new MediaMetadata({
        title,
        artist: "Quaver Mill",
        album: "backing track",
        artwork: [192, 512].map((size) => ({
          src: `/images/icons/app-${size}.png`,
          sizes: `${size}x${size}`,
          type: "image/png",
        })),
      })
    : null;
}
