/*
 * Holds the loaded song or medley in reactive values, along with the notepad, references and
 * nomination that belong to it, so that readers follow a change of music. A load first empties
 * everything through `unloadMusic`, then fills either the song or the medley slot and passes the
 * music to the `Conductor`. For a song, the companions come last, and the nomination arrives
 * later, asynchronously. The factories and lookups come from `companionsOfMusic()` and are
 * optional, so a missing one leaves its value undefined.
 */
import { autorun, nonreactive, ReactiveValue } from "../../platform/reactive";
import type { Computation } from "../../platform/reactive";
import { Reports } from "../../platform/reports/Reports";
import type { SerializedMedley } from "../../types/SerializedMedley";
import type { SerializedSong } from "../../types/SerializedSong";
import type { SongUserAttributes } from "../../types/SongUserAttributes";
import { Song } from "../chart/Song";
import { companionsOfMusic } from "./Companions";
import type { LoadedList } from "./Companions";
import { Conductor } from "./Conductor";
import type { LoadedMedley } from "./LoadedMedley";

/** What is loaded now: a song or a medley, and what goes with it. */
class CurrentMusic {
  private readonly _song = new ReactiveValue<Song | undefined>(undefined);
  private readonly _medley = new ReactiveValue<LoadedMedley | undefined>(undefined);
  /** Shown while the full record is on its way. */
  private readonly _titleFromIndex = new ReactiveValue<string | undefined>(undefined);
  private readonly _listId = new ReactiveValue<string | undefined>(undefined);
  private readonly _notepad = new ReactiveValue<unknown>(undefined);
  private readonly _referenceManager = new ReactiveValue<unknown>(undefined);
  /** False while it isn't known. */
  private readonly _nomination = new ReactiveValue<unknown>(false);

  song(): Song | undefined {
    return this._song.get();
  }

  medley(): LoadedMedley | undefined {
    return this._medley.get();
  }

  /**
   * A song takes precedence over a medley, and with neither the list is empty. The medley is read
   * only when there is no song, so only then does a caller depend on it.
   */
  reactiveSongs(): readonly Song[] {
    const song = this.song();
    return song ? [song] : (this.medley()?.songs() ?? []);
  }

  songs(): readonly Song[] {
    return nonreactive(() => this.reactiveSongs());
  }

  /**
   * `duplicateAndEdit` implies edit mode: given alone, it makes both `editMode` and
   * `useAsTemplate` true for the new `Song`.
   */
  loadSong({
    song: songData,
    songUserAttributes,
    editMode = false,
    duplicateAndEdit = false,
  }: {
    song: SerializedSong;
    songUserAttributes?: SongUserAttributes;
    editMode?: boolean;
    duplicateAndEdit?: boolean;
  }): Song {
    this.unloadMusic();
    const song = new Song({
      songData,
      songPrefs: songUserAttributes,
      editMode: editMode || duplicateAndEdit,
      useAsTemplate: duplicateAndEdit,
    });
    this.showSong(song, "Song");
    // When nobody is signed in, the notepad and references stay undefined and the nomination stays
    // false, just as `unloadMusic` left them.
    if (companionsOfMusic().isSignedIn?.()) this.loadCompanions(song, songUserAttributes);
    return song;
  }

  /** An empty song to write. */
  loadNewSong(): Song {
    this.unloadMusic();
    const song = new Song({ editMode: true });
    this.showSong(song, "New Song");
    this.loadCompanions(song);
    return song;
  }

  loadMedley({ medley, songs }: { medley: SerializedMedley; songs: readonly SerializedSong[] }): void {
    this.unloadMusic();
    // Without a `createMedley` hook this is undefined: the medley slot stays empty and the media
    // session gets the title "Medley".
    const loaded = companionsOfMusic().createMedley?.(medley, songs);
    this._medley.set(loaded);
    Conductor.loadMedley();
    companionsOfMusic().setMediaSession?.(nonreactive(() => loaded?.name()) || "Medley");
  }

  /** The former music goes at once, and the new title is there before its record. */
  preload(id: string): void {
    // Nonreactive, so that a computation calling this doesn't run again when the music it has just
    // unloaded changes.
    nonreactive(() => {
      const title = companionsOfMusic().titleFromIndex?.(id);
      const loadedId = this.song()?.id() ?? this.medley()?.id();
      // With no title to show, or with this very music already loaded, what is there stays
      // untouched.
      if (title === undefined || loadedId === id) return;
      this.unloadMusic();
      // Must follow `unloadMusic`, which clears the prefetched title as well.
      this.setPrefetchedTitle(title);
    });
  }

  unloadMusic(): void {
    // Stopping sets tempo and key back, and that must still reach the song they belong to.
    if (nonreactive(() => !Conductor.stopped())) Conductor.stop();
    this._song.set(undefined);
    this._medley.set(undefined);
    this._notepad.set(undefined);
    this._referenceManager.set(undefined);
    this._nomination.set(false);
    this.setPrefetchedTitle(undefined);
  }

  musicTitle(): string | undefined {
    return this.song()?.name() ?? this.medley()?.name() ?? this._titleFromIndex.get();
  }

  setPrefetchedTitle(title: string | undefined): void {
    this._titleFromIndex.set(title);
  }

  setListId(id: string | undefined): void {
    this._listId.set(id);
  }

  list(): LoadedList | undefined {
    const id = this._listId.get();
    // A missing or empty id gives undefined without a lookup.
    return id ? companionsOfMusic().findList?.(id) : undefined;
  }

  notepad(): unknown {
    return this._notepad.get();
  }

  loadNotepad(attributes?: SongUserAttributes): void {
    const { notes, notesVisible } = attributes ?? {};
    this._notepad.set(companionsOfMusic().createNotepad?.({ notes, notesVisible }));
  }

  references(): unknown {
    return this._referenceManager.get();
  }

  loadReferences(songId: string | undefined): void {
    this._referenceManager.set(companionsOfMusic().createReferenceManager?.(songId));
  }

  /**
   * Both false (not known yet) and null (known to be none) come out as undefined;
   * `nominationLoaded` tells them apart.
   */
  nomination(): unknown {
    return this._nomination.get() || undefined;
  }

  nominationLoaded(): boolean {
    return this._nomination.get() !== false;
  }

  async loadNomination(songId: string | undefined): Promise<void> {
    // Back to "not known" before asking, so the nomination of an earlier song can't be taken for
    // this one's. Without an id it stays that way.
    this._nomination.set(false);
    if (!songId) return;
    try {
      const asked = companionsOfMusic().fetchNomination?.(songId);
      if (!asked) return;
      // An answer without a nomination is stored as null rather than undefined or false, so that
      // it counts as loaded.
      const nomination = await asked;
      // The answer may come when another song is here.
      if (nonreactive(() => this.song()?.id()) === songId) this._nomination.set(nomination ?? null);
    } catch (error) {
      // The value stays false after a failure, so `nominationLoaded` goes on answering false.
      Reports.exception(error);
    }
  }

  /** Keeps the band's plans of everything loaded up to date. */
  automaticallyGenerateBandPlans(): Computation {
    // Reruns when the set of loaded songs changes, and also when anything reactive that
    // `regeneratePlans` reads while it runs changes.
    return autorun(() => this.reactiveSongs().forEach((song) => song.band.regeneratePlans()), {
      detached: true,
    });
  }

  private showSong(song: Song, titleWithoutName: string): void {
    this._song.set(song);
    Conductor.loadSong(song);
    companionsOfMusic().setMediaSession?.(nonreactive(() => song.name()) || titleWithoutName);
  }

  private loadCompanions(song: Song, attributes?: SongUserAttributes): void {
    const id = nonreactive(() => song.id());
    this.loadNotepad(attributes);
    // Not awaited, so the references are set up without waiting for the answer. `loadNomination`
    // catches a failed request itself.
    void this.loadNomination(id);
    this.loadReferences(id);
  }
}

export const Crnt = new CurrentMusic();
