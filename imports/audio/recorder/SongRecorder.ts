import { device } from "../../../platform/device";
import { ToastAlert } from "../../../platform/dialogs";
import { autorun, nonreactive, ReactiveTimer, ReactiveValue } from "../../../platform/reactive";
import { Reports } from "../../../platform/reports";
import { Conductor } from "../../playback/Conductor";
import { Crnt } from "../../playback/Crnt";
import { AudioManager } from "../engine/AudioManager";
import type { AudioRecorder } from "./AudioRecorder";
import { recordingFileName } from "./recordingFileName";

const longestSeconds = 600;
const shortestSeconds = 2;
/** After the stop, so that what still sounds is in the file. */
const tailMs = 4500;

const armed = new ReactiveValue(false);
const recorder = new ReactiveValue<AudioRecorder | undefined>(undefined);
const second = new ReactiveTimer();
let loading: Promise<void> | undefined;
let fileName = "";
let finishing: ReturnType<typeof setTimeout> | undefined;

const present = () => nonreactive(() => recorder.get());

/** Records the band: armed, it begins with the next play and ends with the next stop, as an MP3 to download. */
export const SongRecorder = {
  armed: (): boolean => armed.get(),

  loaded: (): boolean => recorder.get() !== undefined,

  arm: () => armed.set(true),

  disarm(): void {
    armed.set(false);
    if (finishing === undefined) present()?.cancel();
  },

  /** Reactive, once a second; nothing while no recording runs. */
  recordingTime(): number | undefined {
    second.watch();
    return recorder.get()?.recordingTime();
  },

  async load(): Promise<void> {
    if (device().isPhoneApp) return;
    try {
      await (loading ??= load());
    } catch (error) {
      loading = undefined;
      Reports.exception(error);
    }
  },
};

async function load(): Promise<void> {
  const { AudioRecorder } = await import("./AudioRecorder");
  recorder.set(await AudioRecorder.create(AudioManager.webAudioRecoderTap, longestSeconds));
  second.start(1);
  autorun(followConductor, { detached: true });
}

function followConductor(): void {
  const isStopped = Conductor.stopped();
  const isArmed = armed.get();
  const component = present()!;
  if (isStopped) end(component);
  else if (isArmed) {
    // A new song must not run into the tail of the last one.
    if (finishing !== undefined) finish(component);
    if (!component.isRecording()) begin(component);
  } else if (finishing !== undefined) finish(component);
}

function begin(component: AudioRecorder): void {
  // The next song may be here before the file is made.
  fileName = nonreactive(() => {
    const song = Crnt.song();
    const bpm = song && !song.prefs.autoSpeedup.enabled() ? song.bpm() : undefined;
    return recordingFileName(Crnt.musicTitle() || "Unknown song", bpm);
  });
  component.start();
}

function end(component: AudioRecorder): void {
  if (!component.isRecording() || finishing !== undefined) return;
  if ((component.recordingTime() ?? 0) < shortestSeconds) {
    component.cancel();
    return;
  }
  armed.set(false);
  ToastAlert.alert("Will begin downloading shortly...", "success");
  finishing = setTimeout(() => {
    ToastAlert.hide();
    finish(component);
  }, tailMs);
}

function finish(component: AudioRecorder): void {
  clearTimeout(finishing);
  finishing = undefined;
  const name = fileName;
  component.finish().then((file) => offer(file, name), Reports.exception);
}

function offer(file: Blob, name: string): void {
  const address = URL.createObjectURL(file);
  const link = document.createElement("a");
  link.href = address;
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(address), 1000);
}
