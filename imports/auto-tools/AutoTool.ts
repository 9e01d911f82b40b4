import { EventEmitter } from "../../platform/events";
import { nonreactive, ReactiveMap } from "../../platform/reactive";
import type { SongUserAttributes } from "../../types/SongUserAttributes";

/** What the practice tools read and change of their song. */
export interface ToolSong {
  editMode(): boolean;
}

/** A practice tool's settings for one user and one song, under the keys of the stored attributes. */
export abstract class AutoTool<Song extends ToolSong = ToolSong> extends EventEmitter<{
  changedSettings: Partial<SongUserAttributes>;
  persistPlease: Partial<SongUserAttributes>;
  toggled: undefined;
  enabled: undefined;
  disabled: undefined;
}> {
  protected readonly settings = new ReactiveMap<string, unknown>();

  constructor(
    readonly prefix: "af" | "am" | "as",
    readonly song: Song,
  ) {
    super();
  }

  enabledSetting(): "afOn" | "amOn" | "asOn" {
    return `${this.prefix}On`;
  }

  init(record: SongUserAttributes): void {
    this.clearSettings();
    if (record[this.enabledSetting()]) this.settings.set(this.enabledSetting(), true);
  }

  clearSettings(): void {
    this.settings.clear();
  }

  setSetting(key: keyof SongUserAttributes, value: unknown): void {
    this.settings.set(key, value);
    const change = { [key]: value } as Partial<SongUserAttributes>;
    this.emit("changedSettings", change);
    this.emit("persistPlease", change);
  }

  /** Practice tools rest while the song is edited. */
  enabled(): boolean {
    return !this.song.editMode() && !!this.settings.get(this.enabledSetting());
  }

  toggle(): void {
    const key = this.enabledSetting();
    this.settings.set(key, nonreactive(() => this.enabled()) ? null : true);
    const enabled = nonreactive(() => this.enabled());
    this.emit("toggled");
    this.emit(enabled ? "enabled" : "disabled");
    this.emit("persistPlease", { [key]: enabled || null });
  }

  enable(): void {
    if (!nonreactive(() => this.enabled())) this.toggle();
  }

  disable(): void {
    if (nonreactive(() => this.enabled())) this.toggle();
  }

  protected number(key: keyof SongUserAttributes): number | undefined {
    return (this.settings.get(key) as number | null | undefined) ?? undefined;
  }
}

/** A whole number from whatever a control hands over; nothing usable, or 0, gives 1. */
export function wholeNumberOr1(value: unknown, min: number, max: number): number {
  const number = Math.floor(Number(value) || 1);
  return Math.min(max, Math.max(min, number));
}
