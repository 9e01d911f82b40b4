/*
 * Builds one tracking function for each key of eventNames; calling it sends the matching event
 * name and optional properties to Analytics. Chatty events are debounced by name, while band
 * settings have a timer for each instrument and key. Every send runs inside a guard that reports
 * what is thrown, also when it happens later in a timer.
 */
import { Reports } from "../../platform/reports/Reports";
import { debounce } from "../../platform/timing";
import { Analytics } from "./Analytics";
import { eventNames } from "./eventNames";
import type { EventName } from "./eventNames";

type Properties = Record<string, unknown>;
type Track = (argument?: Properties) => void;

/** Sliders call many times a second; each gesture becomes one event. */
const debounced: Partial<Record<EventName, number>> = {
  bandCustomVolumeSet: 800,
  bandCustomPanSet: 800,
  bandGlobalVolumeSet: 800,
  bandGlobalPanSet: 800,
  bandGlobalMuteSet: 800,
  bandSwingSet: 800,
};

/**
 * Reshapes arguments before sending: a pageId of "tuning" goes out as label "tuning". Events not
 * listed pass through unchanged.
 */
const conversions: Partial<Record<EventName, (argument: Properties) => Properties>> = {
  helpPageOpen: ({ pageId }) => ({ label: pageId }),
  indexByLetter: ({ letter }) => ({ label: letter }),
};

/** Named tracking functions. Whatever fails here never reaches the caller. */
export const eventTracker = {
  ...(Object.fromEntries(
    (Object.keys(eventNames) as EventName[]).map((name) => [name, trackingFunction(name)]),
  ) as Record<EventName, Track>),
  bandSettingSet,
};

function trackingFunction(name: EventName): Track {
  const send = (argument?: Properties) => {
    const convert = conversions[name];
    guarded(() => Analytics.trackEvent(eventNames[name], argument && convert ? convert(argument) : argument));
  };
  // Looked up while the module loads, so the table of delays must be initialised before
  // eventTracker is built.
  const quiet = debounced[name];
  return quiet ? debounce(send, quiet) : send;
}

const settingTimers = new Map<string, ReturnType<typeof setTimeout>>();

/** One event a setting and instrument, a second after its last change. */
function bandSettingSet(argument: { instrument: string; key: string; serialized: unknown }): void {
  const { instrument, key, serialized } = argument;
  // Keeps settings apart: guitar_bassRuns and bass_timing wait side by side, while a repeat of the
  // same pair replaces its timer and value.
  const pending = `${instrument}_${key}`;
  clearTimeout(settingTimers.get(pending));
  settingTimers.set(
    pending,
    setTimeout(() => {
      // Removed once fired, so the map holds only pairs still waiting.
      settingTimers.delete(pending);
      guarded(() =>
        Analytics.trackEvent("Band.SettingSet", { instrument, key, value: settingText(serialized) }),
      );
    }, 1000),
  );
}

/** A stored setting in one line: plain words and numbers bare, everything else as JSON. */
function settingText(serialized: unknown): string {
  // JSON.stringify gives undefined for undefined, which becomes an empty text here.
  if (typeof serialized !== "object" || serialized === null) return JSON.stringify(serialized) ?? "";
  return Object.entries(serialized)
    .map(([name, value]) => {
      const json = JSON.stringify(value) ?? "";
      // Quotes stay where a space or quote would blur the end of the value: "a b" keeps them, mm
      // loses them.
      const keepQuotes = typeof value === "string" && /[ "']/.test(value);
      return `${name}=${keepQuotes || typeof value === "object" ? json : json.replace(/^"(.*)"$/, "$1")}`;
    })
    .join(" ");
}

function guarded(send: () => void): void {
  try {
    send();
  } catch (error) {
    Reports.exception(error);
  }
}
