/*
 * Keeps a looping or regularly repeated silent clip going in an audio element while the page is
 * visible or the band plays. The exported methods merely record what changed and call update,
 * which compares the wish with the element and starts or stops it. A start goes through play and
 * ends in settle, which looks at the wish again, since it may have changed meanwhile. A refused
 * start waits for the next gesture. Before init there is no element, so the flags are just
 * remembered.
 */
import { nonreactive } from "../../../../platform/reactive";
import { PageVisibilityWatcher } from "../../../browser/PageVisibilityWatcher";
import { MuteSwitchBypassSetting } from "./MuteSwitchBypassSetting";
import { silentMP3 } from "./silentMP3";

const clipSeconds = 3;
const mildRestart = 30_000;
const settlingEvents = ["playing", "abort", "error"] as const;
const gestures = [
  "click",
  "contextmenu",
  "auxclick",
  "dblclick",
  "mousedown",
  "mouseup",
  "touchend",
  "keydown",
  "keyup",
] as const;

let element: HTMLAudioElement | undefined;
let source = "";
/**
 * True from the call of play until it settles; update keeps its hands off in between and settle
 * catches up.
 */
let inFlight = false;
let activelyPlaying = false;
let pageInBackground = false;
let awaitingGesture = false;
let restartTimer: ReturnType<typeof setTimeout> | undefined;

/** A hidden element that plays silence while the band plays: the ringer switch then leaves the band alone. */
export const SilentTagAudioPlayer = {
  init(): void {
    if (element) return;
    // The bytes are spread as arguments of one call, so the clip has to stay short: engines limit
    // how many arguments they take.
    source = "data:audio/mpeg;base64," + btoa(String.fromCharCode(...silentMP3(clipSeconds)));
    element = document.createElement("audio");
    element.controls = false;
    element.disableRemotePlayback = true;
    element.setAttribute("x-webkit-airplay", "deny");
    element.preload = "auto";
    element.src = source;
    element.loop = true;
    element.load();
    PageVisibilityWatcher.on("visible", () => this.setPageInBackground(false)).on("hidden", () =>
      this.setPageInBackground(true),
    );
    update();
  },

  setActivelyPlaying(playing: boolean): void {
    activelyPlaying = playing;
    update();
  },

  setPageInBackground(hidden: boolean): void {
    pageInBackground = hidden;
    update();
  },
};

/**
 * A visible page is reason enough even when the band rests; a hidden page needs the band to play.
 */
const shouldPlay = () => !pageInBackground || activelyPlaying;

function update(): void {
  if (!element || inFlight) return;
  listenForGestures(false);
  if (shouldPlay()) {
    if (element.paused) play(element);
    return;
  }
  clearTimeout(restartTimer);
  if (element.paused) return;
  element.pause();
  // Without a source the element lets go of its media; play() puts the source back before the next
  // start.
  element.removeAttribute("src");
  element.load();
}

function play(audio: HTMLAudioElement): void {
  const setting = nonreactive(() => MuteSwitchBypassSetting.get());
  if (setting === "off") return;
  if (!audio.getAttribute("src")) {
    audio.src = source;
    audio.load();
  }
  audio.loop = setting === "aggressive";
  inFlight = true;
  const settled = () => {
    for (const name of settlingEvents) audio.removeEventListener(name, settled);
    settle(audio);
  };
  try {
    const playing = audio.play() as Promise<void> | undefined;
    // Old browsers return nothing from play(), so there the first of the settling events stands in
    // for the promise.
    if (playing) playing.then(settled, settled);
    else for (const name of settlingEvents) audio.addEventListener(name, settled);
  } catch {
    // A play that throws must settle too, or inFlight would stay true and update would never act
    // again.
    settled();
  }
}

function settle(audio: HTMLAudioElement): void {
  inFlight = false;
  if (shouldPlay() && audio.paused) {
    // Refused for want of a gesture: the next one tries again.
    listenForGestures(true);
    return;
  }
  listenForGestures(false);
  if (!shouldPlay()) {
    if (!audio.paused) audio.pause();
    return;
  }
  if (nonreactive(() => MuteSwitchBypassSetting.get()) !== "mild") return;
  // An earlier play may have left its timer running; without this, two chains of restarts would go
  // on side by side.
  clearTimeout(restartTimer);
  // Counted from the start of the clip: 3 seconds of silence, then about 27 without, then again
  // from the beginning.
  restartTimer = setTimeout(() => {
    audio.currentTime = 0;
    play(audio);
  }, mildRestart);
}

function listenForGestures(on: boolean): void {
  if (on === awaitingGesture) return;
  awaitingGesture = on;
  // Removal finds a listener only if capture is the same as when it was added, so both share these
  // options.
  const options = { capture: true, passive: true };
  for (const name of gestures)
    if (on) window.addEventListener(name, update, options);
    else window.removeEventListener(name, update, options);
}
