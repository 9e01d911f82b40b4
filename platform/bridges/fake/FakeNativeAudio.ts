/*
 * Answers the native audio commands in memory. A call on the bridge goes through `fakeCommand`,
 * which records it and, after a timer, hands it to `run`; what `run` returns is the answer. `run`
 * tracks the engine state and the stored sample ids, and can pass commands on to a `NativeSound`.
 * Batches are refused until `startEngine` has run, and again after `stopEngine` or `teardown`.
 */
import type { NativeAudioBridge } from "..";
import { fakeCommand } from "./fakeCommand";
import type { Calls, FakeOptions } from "./fakeCommand";
import { NativeSound } from "./NativeSound";

export interface FakeNativeAudioOptions extends FakeOptions {
  apiVersion?: number;
  /** Plays through a web audio graph, so that this way can be heard. */
  sound?: boolean;
}

type Argument = Record<string, unknown>;

const commands = [
  "setup",
  "teardown",
  "defineSamples",
  "storeSample",
  "startEngine",
  "stopEngine",
  "setMasterVolume",
  "setMasterPitchShift",
  "setMasterEQ",
  "setChannelVolume",
  "setChannelPan",
  "setChannelMuted",
  "setChannelEQ",
  "sendBatchedCommands",
] as const;

const notRunning = "com.quavermill.AudioEngineNotRunning";

/** Behaves as the native audio plug-in does, and records what it was told. */
export class FakeNativeAudio {
  readonly calls: Calls = [];
  readonly stored = new Set<string>();
  readonly bridge: NativeAudioBridge;
  private running = false;
  private lastPlayback = 0;
  private readonly sound: NativeSound | undefined;

  constructor(readonly options: FakeNativeAudioOptions = {}) {
    this.sound = options.sound ? new NativeSound() : undefined;
    this.bridge = { apiVersion: options.apiVersion ?? 8 };
    for (const command of commands)
      this.bridge[command] = fakeCommand(command, this.calls, options, (argument) =>
        this.run(command, argument as Argument),
      );
  }

  private run(command: string, argument: Argument): unknown {
    switch (command) {
      case "startEngine":
        this.running = true;
        break;
      case "stopEngine":
      case "teardown":
        this.running = false;
        break;
      case "defineSamples":
        // Gives back whole entries, not ids: with "a" stored, defining "a" and "b" returns just
        // the entry of "b".
        return {
          samplesThatNeedStoring: (argument as unknown as { sampleId: string }[]).filter(
            ({ sampleId }) => !this.stored.has(sampleId),
          ),
        };
      case "storeSample":
        this.stored.add(argument.sampleId as string);
        break;
      case "sendBatchedCommands":
        // `fakeCommand` catches this and hands the message to `fail`; no command of the batch has
        // run by then.
        if (!this.running) throw new Error(notRunning);
        return (argument as unknown as [string, Argument][]).map(([name, each]) =>
          this.runBatched(name, each),
        );
    }
    this.sound?.run(command, argument);
    return {};
  }

  /**
   * A failure set for a command inside a batch fills its place in the list of answers; the batch
   * itself succeeds and the others still run.
   */
  private runBatched(command: string, argument: Argument): unknown {
    const failure = this.options.failures?.[command];
    if (failure !== undefined) return { error: failure };
    if (command !== "playSample") {
      this.sound?.run(command, argument);
      return {};
    }
    // Ids count up from "1"; a playSample that failed above uses up none.
    const playbackId = String(++this.lastPlayback);
    this.sound?.run(command, { ...argument, playbackId });
    return { playbackId };
  }
}
