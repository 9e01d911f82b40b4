/*
 * Keeps two stacks of chart snapshots and moves the song between them. An edit calls
 * `takeSnapshot` before it changes anything; `undo` and `redo` then take from one stack and put
 * the present chart on the other. Restoring goes through the song's `loadSnapshot`, which takes no
 * snapshot itself, so an undo leaves the redo stack intact.
 */
import { Dependency, nonreactive } from "../../platform/reactive";
import type { SelectionRange } from "../../types/SelectionRange";
import type { SerializedSection } from "../../types/SerializedSong";
import type { TimeSignature } from "../../types/TimeSignature";
import type { Song } from "./Song";

/** The whole chart, with ids, so that the display knows its sections and cells again. */
export interface SongSnapshot {
  key: string;
  timeSignature: TimeSignature;
  sections: SerializedSection[];
  focus: SelectionRange | undefined;
}

/** Undo and redo without end: every edit puts down the chart as it was before. */
export class SongEditHistory {
  private _undoStack: SongSnapshot[] = [];
  private _redoStack: SongSnapshot[] = [];
  private readonly _undoRedoDep = new Dependency();

  constructor(readonly song: Song) {}

  takeSnapshot(): void {
    const snapshot = this.currentSnapshot();
    // A chart without a key or sections is not worth returning to, so its first edit can't be
    // undone.
    if (!snapshot?.sections.length) return;
    // A new edit starts another branch, to which the undone states no longer belong.
    this._redoStack = [];
    this._undoStack.push(snapshot);
    this._undoRedoDep.changed();
  }

  undo(): void {
    this.swap(this._undoStack, this._redoStack);
  }

  redo(): void {
    this.swap(this._redoStack, this._undoStack);
  }

  canUndo(): boolean {
    this._undoRedoDep.depend();
    return this._undoStack.length > 0;
  }

  canRedo(): boolean {
    this._undoRedoDep.depend();
    return this._redoStack.length > 0;
  }

  clear(): void {
    this._undoStack = [];
    this._redoStack = [];
    this._undoRedoDep.changed();
  }

  restoreSnapshot(snapshot: SongSnapshot): void {
    this.song.loadSnapshot(snapshot);
    this._undoRedoDep.changed();
  }

  private swap(from: SongSnapshot[], to: SongSnapshot[]): void {
    const snapshot = from.pop();
    if (!snapshot) return;
    // Must be read before the restore overwrites it. With A and B on the undo stack and C showing,
    // undo puts C on the redo stack and shows B.
    const current = this.currentSnapshot();
    if (current) to.push(current);
    this.restoreSnapshot(snapshot);
  }

  private currentSnapshot(): SongSnapshot | undefined {
    return nonreactive(() => this.song.getSnapshotData());
  }
}
