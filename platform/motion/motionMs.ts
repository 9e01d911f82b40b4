import { testOptions } from "../testOptions";

/** How long an animation lasts; every wait tied to one asks here. No time at all in tests that ask for it. */
export function motionMs(milliseconds: number): number {
  return testOptions().instant ? 0 : milliseconds;
}
