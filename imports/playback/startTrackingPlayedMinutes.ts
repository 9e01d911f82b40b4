import { Account } from "../../platform/connection";
import { nonreactive } from "../../platform/reactive";
import { rpcUpdatePlayedMinutes } from "../methods/general";
import { Conductor } from "./Conductor";

let started = false;

/** Credits the user with minutes of playing: the first after ten seconds, then one a minute. */
export function startTrackingPlayedMinutes(): void {
  if (started) return;
  started = true;
  let seconds = 0;
  setInterval(() => {
    nonreactive(() => {
      if (!Conductor.playing()) return;
      seconds++;
      if (Account.userId() && seconds % 60 === 10) rpcUpdatePlayedMinutes({ inc: 1 }).catch(() => {});
    });
  }, 1000);
}
