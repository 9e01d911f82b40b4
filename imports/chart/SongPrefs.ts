/*
 * Keeps what one user has chosen for a song and passes each change on to be saved. Loading fills
 * the values directly, while the setters bound a value, store it and then persist it. A new key or
 * capo also makes the song rebuild its metadata and play order, since both alter what is shown.
 * The practice tools and the band don't save by themselves but emit "persistPlease", which ends in
 * the same `save`.
 */
import { nonreactive, ReactiveValue } from "../../platform/reactive";
import type { SerializedSong } from "../../types/SerializedSong";
import type { SongUserAttributes } from "../../types/SongUserAttributes";
import { AutoFinishSettings } from "../auto-tools/AutoFinishSettings";
import { AutoModulateSettings } from "../auto-tools/AutoModulateSettings";
import { AutoSpeedupSettings } from "../auto-tools/AutoSpeedupSettings";
import type { Band } from "../band/Band";
import { createAuthorPreset } from "../band/presets/BandPreset";
import { bounded, toNumberOr } from "../lib/numbers";
import { Chord } from "../music/Chord";
import { migrateOldKeyStyle } from "../music/keys";
import { bpmToTpm, tpmToBpm } from "../music/tempo";
import { chartServices } from "./ChartServices";
import type { Song } from "./Song";

const highestCapoFret = 11;
/** A key change moves the capo along, up to this fret. */
const highestMovedCapoFret = 5;
const bpmWithoutValue = 80;

/** One user's key, tempo, capo, band and practice tools for one song. Every change is saved by itself. */
export class SongPrefs {
  readonly autoSpeedup: AutoSpeedupSettings;
  readonly autoFinish: AutoFinishSettings;
  readonly autoModulate: AutoModulateSettings;
  readonly band: Band;
  private readonly _capo = new ReactiveValue(0);
  private readonly _key = new ReactiveValue<string | undefined>(undefined);
  private readonly _tpm = new ReactiveValue<number | undefined>(undefined);

  constructor(readonly song: Song) {
    this.autoSpeedup = new AutoSpeedupSettings(song);
    this.autoFinish = new AutoFinishSettings(song);
    this.autoModulate = new AutoModulateSettings(song);
    this.band = chartServices().createBand(song);
    // An arrow function, so that `this` is still these preferences when an emitter calls it.
    const save = (attributes: SongUserAttributes) => this.save(attributes);
    this.autoFinish.on("persistPlease", save);
    this.autoSpeedup.on("persistPlease", save);
    this.autoModulate.on("persistPlease", save);
    this.band.on("persistPlease", save);
  }

  /**
   * Sets the fields without the setters: nothing is written back, and the song, still under
   * construction, isn't asked to rebuild its play order.
   */
  load(attributes: SongUserAttributes = {}, songData: SerializedSong): void {
    this._key.set(attributes.key ? migrateOldKeyStyle(attributes.key) : undefined);
    this._tpm.set(attributes.tpm ?? undefined);
    this._capo.set(attributes.capoFret || 0);
    this.autoSpeedup.init(attributes);
    this.autoFinish.init(attributes);
    this.autoModulate.init(attributes);
    // Reads the song's meter, which must therefore be set before this is called.
    nonreactive(() => this.loadBand(attributes, songData));
  }

  capo(): number {
    return this._capo.get();
  }

  setCapo(fret: number | string): void {
    const capo = nonreactive(() => this.capo());
    // Input that is no number leaves the capo where it is; other values are cut to the range from
    // 0 to 11.
    this._capo.set(bounded(toNumberOr(fret, capo), 0, highestCapoFret));
    this.showInNewKey();
    this.persist("capo");
  }

  /** The key the user hears the song in; absent for the charted one. */
  key(): string | undefined {
    return this._key.get();
  }

  setKey(key: string): void {
    // The key heard so far has to be read before the new one is set, or the distance would come
    // out as 0.
    const [before, capo] = nonreactive(() => [this.song.keyHeard(), this.capo()] as const);
    this._key.set(key);
    this.persist("key");
    if (capo > 0 && before) {
      // The chord shapes on the screen stay the same as long as the neck is long enough.
      const fret = capo + new Chord(key).chroma - new Chord(before).chroma;
      // The distance is not wrapped at the octave. With the capo on 2, G to A gives 2 + 9 - 7 = 4,
      // but G to F gives 0 and C to B gives 13, and in such cases the capo is taken off.
      this._capo.set(fret >= 1 && fret <= highestMovedCapoFret ? fret : 0);
      this.persist("capo");
    }
    this.showInNewKey();
  }

  /** The user's own tempo; absent for the song's. */
  tpm(): number | undefined {
    return this._tpm.get();
  }

  bpm(): number | undefined {
    const tpm = this.tpm();
    return tpm ? tpmToBpm({ tpm, timeSignature: this.song.timeSignature() }) : undefined;
  }

  setBpm(value?: number | string): void {
    let bpm = toNumberOr(value, NaN);
    if (Number.isNaN(bpm)) {
      console.error("Tried to set a tempo that is no number:", value);
      // A tempo is set even for unusable input, so playback has one to go by.
      bpm = bpmWithoutValue;
    }
    const timeSignature = nonreactive(() => this.song.timeSignature());
    this.setTpm(bpmToTpm({ bpm, timeSignature }));
  }

  setTpm(tpm: number): void {
    // NaN would pass through the bounds and be stored, so the old tempo is kept instead.
    if (Number.isNaN(tpm)) return;
    const { min, max } = nonreactive(() => this.tpmBounds());
    this._tpm.set(bounded(tpm, min, max));
    this.autoSpeedup.ensureMaxTpmIsAtLeast(tpm);
    this.persist("tpm");
  }

  adjustBpm(difference: number): void {
    // Starts from the user's tempo or else the song's, and goes through `setBpm`, so the result is
    // bounded as well.
    this.setBpm(nonreactive(() => this.bpm() ?? this.song.bpm()) + difference);
  }

  tpmBounds(): { min: number; max: number } {
    const timeSignature = this.song.timeSignature();
    // Limits in beats per minute, converted for the meter: 20 to 200 becomes 40 to 400 in 4/4.
    const [slowest, fastest] = timeSignature === "3/4" ? [30, 300] : [20, 200];
    // The limits must not vary with a user's preferences, so the conversion is told to ignore
    // them.
    const toTpm = (bpm: number) => bpmToTpm({ bpm, timeSignature, ignoreUserPreferences: true });
    return { min: toTpm(slowest), max: toTpm(fastest) };
  }

  /**
   * Reads the value back from its field, so it has to be called after the field is set.
   */
  persist(field: "key" | "tpm" | "capo"): void {
    nonreactive(() => {
      if (field === "key") this.save({ key: this.key() });
      else if (field === "tpm") this.save({ tpm: this.tpm() });
      else this.save({ capoFret: this.capo() });
    });
  }

  /** A new song has no record to hang attributes on, and what is tried out in the editor is nobody's choice yet. */
  private save(attributes: SongUserAttributes): void {
    const id = nonreactive(() => this.song.id());
    if (id && !this.song.editMode()) chartServices().saveSongAttributes(id, attributes);
  }

  private showInNewKey(): void {
    this.song.sections.updateMeta();
    this.song.relinearize();
  }

  /** The user's own choice first, then the author's band, then the default one. */
  private loadBand(attributes: SongUserAttributes, songData: SerializedSong): void {
    const services = chartServices();
    const { band, song } = this;
    const timeSignature = song.timeSignature();
    const songHasBand = Object.keys(songData.band ?? {}).length > 0;
    const isOwnSong = songData.userId === services.signedInUser()?.id;
    band.songNamesBand = songHasBand || !!songData.presetId;
    // Someone else's band is offered as a preset under their name, even when the user's own choice
    // is loaded below. On one's own song the same settings are loaded as plain settings.
    if (songHasBand && songData.userId && !isOwnSong)
      band.authorPreset = createAuthorPreset({
        band: songData.band,
        timeSignature,
        name: songData.userFirst || "Author",
      });

    // The user's own settings outrank the song's preset, so that preset is considered only when
    // the user has none. An id that isn't found falls through to the cases below.
    const presetId = attributes.presetId || (attributes.band ? undefined : songData.presetId);
    const preset = presetId ? services.findBandPreset(presetId) : undefined;
    if (preset) band.loadPreset(preset);
    else if (!attributes.band && band.authorPreset) band.loadPreset(band.authorPreset);
    else band.loadSettings(attributes.band ?? songData.band);
  }
}
