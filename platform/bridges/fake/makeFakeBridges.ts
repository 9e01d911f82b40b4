/*
 * Builds fake bridges from plain options. `make` reads the options of one bridge and returns the
 * fake under that bridge's name, ready to be spread into the result. Fake and test share the
 * options object, so either sees what the other changes in it. Audio and extras commands answer
 * later through `fakeCommand`; most phone and desktop functions just record.
 */
import type { Bridges, DesktopBridge, NativeExtrasBridge, PhoneBridge } from "..";
import { FakeNativeAudio } from "./FakeNativeAudio";
import type { FakeNativeAudioOptions } from "./FakeNativeAudio";
import { fakeCommand } from "./fakeCommand";
import type { Calls, FakeOptions } from "./fakeCommand";

type Options = Record<string, unknown>;

const extras = [
  "getBuildInfo",
  "getLatency",
  "detectMuteSwitch",
  "disableIdleTimeout",
  "enableIdleTimeout",
  "share",
] as const;

/**
 * Stand-ins for the bridges that a test names, with their options. Each writes into its options what a
 * test wants back: `calls`, and functions that do what only the device could.
 */
export function makeFakeBridges(asked: Record<string, unknown>): Bridges {
  const make = <Bridge>(name: string, fake: (options: Options) => Bridge) => {
    // Spreading undefined adds no key, so a bridge not asked for is absent from the result.
    if (!asked[name]) return undefined;
    const options = Object(asked[name] === true ? {} : asked[name]) as Options;
    // For `true` a new object is made; storing it in `asked` lets the test reach what the fake
    // writes there.
    asked[name] = options;
    return { [name]: fake(options) };
  };
  return {
    ...make("phone", fakePhone),
    ...make("nativeAudio", fakeAudio),
    ...make("nativeExtras", fakeExtras),
    ...make("desktop", fakeDesktop),
  };
}

function fakePhone(options: Options): PhoneBridge {
  const { calls, note } = recorder(options);
  const links: ((address: string) => void)[] = [];
  options.openLink = (address: string) => links.forEach((fn) => fn(address));
  return {
    deviceReady: Promise.resolve(),
    // Records all arguments as one array, while `note` keeps the first alone.
    open: (...argument) => void calls.push(["open", argument]),
    splash: { show: note("splash.show"), hide: note("splash.hide") },
    statusBar: { show: note("statusBar.show"), style: note("statusBar.style") },
    onUniversalLink: (fn) => void links.push(fn),
    print: note("print"),
    switchToDownloadedVersion: async () => void calls.push(["switchToDownloadedVersion", undefined]),
  };
}

function fakeAudio(options: Options) {
  const fake = new FakeNativeAudio(options as FakeNativeAudioOptions);
  options.calls = fake.calls;
  return fake.bridge;
}

/** `answers` in the options holds what the commands find out. */
function fakeExtras(options: Options): NativeExtrasBridge {
  const { calls } = recorder(options);
  const answers = (options.answers ?? {}) as Options;
  // `answers[name]` is read when the command answers, so entries changed later count; replacing
  // the whole `answers` object has no effect.
  return Object.fromEntries(
    extras.map((name) => [name, fakeCommand(name, calls, options as FakeOptions, () => answers[name])]),
  );
}

function fakeDesktop(options: Options): DesktopBridge {
  const { note } = recorder(options);
  const closing: (() => void)[] = [];
  options.close = () => closing.forEach((fn) => fn());
  return {
    platform: (options.platform as string) ?? "linux",
    openExternal: note("openExternal"),
    onClose: (fn) => void closing.push(fn),
  };
}

/**
 * The list in the options is the same array that `note` writes to, so later calls show up there.
 */
function recorder(options: Options) {
  const calls: Calls = [];
  options.calls = calls;
  return { calls, note: (command: string) => (argument?: unknown) => void calls.push([command, argument]) };
}
