/*
 * Lays out the public front page: navigation, a headline with a sign-up button beside the animated
 * chart, three reasons and the policy links. It holds no state of its own; LandingPageNav is the
 * part that reacts to whether somebody is signed in.
 */
import type { ReactNode } from "react";
import { LandingPageNav } from "./LandingPageNav";
import { PlayingChart } from "./PlayingChart";

/**
 * The title doubles as the React key of its article, so no two entries may share one.
 */
const reasons: { title: string; text: string }[] = [
  {
    title: "Real instruments",
    text: "Guitar, bass and mandolin, recorded note by note, play every chord the way a band would. No two rounds are quite alike.",
  },
  {
    title: "Any key, any speed",
    text: "Start slowly, let the tempo climb as you loop the hard part, and move the song to the key you sing in.",
  },
  {
    title: "Your own charts",
    text: "Pick a tune from the library, or type in the chords of any song and play along a minute later.",
  },
];

/** What this is, in one glance, and the way in. */
export function LandingPage(): ReactNode {
  // The chart beside the headline is hidden from screen readers, so the headline and paragraph
  // have to carry the message alone. The footer links have real addresses besides their
  // data-policy, whose values are the two that PolicyModal takes.
  return (
    <div className="landingPage">
      <LandingPageNav />
      <main>
        <section className="landingPage-hero">
          <div>
            <h1>Practice with a band that never gets tired.</h1>
            <p>
              Quaver Mill backs you up on bluegrass, old-time, Celtic, country and blues tunes, as slow or as
              fast as you like.
            </p>
            <a href="/signup" className="btn btn-primary btn-lg" data-atcl="LandingPage.GetStarted">
              Start playing
            </a>
          </div>
          <PlayingChart />
        </section>
        <section className="landingPage-reasons">
          {reasons.map(({ title, text }) => (
            <article key={title}>
              <h2>{title}</h2>
              <p>{text}</p>
            </article>
          ))}
        </section>
      </main>
      <footer className="landingPage-footer">
        <a href="/terms" className="js-global-openPolicy" data-policy="terms">
          Terms of Use
        </a>
        <a href="/privacy" className="js-global-openPolicy" data-policy="privacy">
          Privacy Policy
        </a>
      </footer>
    </div>
  );
}
