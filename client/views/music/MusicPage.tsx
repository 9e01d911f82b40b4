/*
 * Loads the song named in the address, draws its chart and offers play, tempo and key. The loaded
 * song lives in Crnt and the playing position in Conductor; the views here read both and keep only
 * a half-typed tempo of their own. Loading goes through load, which fills Crnt, and the chart
 * appears once Crnt has a song. Clicking a cell starts playback there, and leaving the screen
 * stops it.
 */
import { useEffect, useState } from "react";
import type { ReactNode } from "react";
import type { Section } from "../../../imports/chart/Section";
import type { Song } from "../../../imports/chart/Song";
import { errorText } from "../../../imports/lib/errorText";
import { unsentSongAttributes } from "../../../imports/library/songAttributes";
import { rpcFetchSong } from "../../../imports/methods/songs";
import { majorKeys, minorKeys } from "../../../imports/music/keys";
import { Conductor } from "../../../imports/playback/Conductor";
import { Crnt } from "../../../imports/playback/Crnt";
import { ToastAlert } from "../../../platform/dialogs";
import { memo, nonreactive } from "../../../platform/reactive";
import { router } from "../../../platform/router";
import { Markup, showPage, useAutorun, view } from "../../../platform/views";
import { activeScreen, fullyVisibleScreen } from "../appContainer/screens";
import { IeNotice } from "../public/IeNotice";
import "../../startPlayback";

/**
 * Fetches a song and puts it into Crnt. Failures end here, as a page or a toast, so callers
 * needn't await it.
 */
async function load(songId: string): Promise<void> {
  Crnt.preload(songId);
  try {
    const { song, songUserAttributes } = await rpcFetchSong({ songId });
    // The visitor may have moved on during the request. If song A's answer arrives when the
    // address already names B, it is dropped instead of replacing B.
    if (router.current()?.params.songId !== songId) return;
    // The unsent attributes are spread last, so they win over the server's values for the same
    // names.
    Crnt.loadSong({
      song,
      songUserAttributes: { ...songUserAttributes, ...unsentSongAttributes(songId) },
    });
  } catch (error) {
    // A missing song replaces the page; another error leaves it and shows a toast.
    if ((error as { error?: unknown }).error === "document-not-found") showPage("notFound");
    else ToastAlert.alert(errorText(error), "danger");
  }
}

/** The addresses of this screen that need the editor, or medleys. */
const notPlayable = ["new-song", "new-medley", "show-medley"];

/** Shows a song and plays it. */
export default view(function MusicPage() {
  const songId = router.param("songId");
  const routeName = router.routeName() ?? "";
  useEffect(() => {
    if (notPlayable.includes(routeName)) showPage("notFound");
  }, [routeName]);
  useEffect(() => {
    // A song that Crnt already holds isn't fetched again, for example on returning from a side
    // screen.
    if (songId && nonreactive(() => Crnt.song()?.id()) !== songId) void load(songId);
  }, [songId]);
  useAutorun(() => {
    // Playing is read nonreactively, so this reruns when the screens change and not each time the
    // band starts or stops.
    if (activeScreen() !== "music" && nonreactive(() => Conductor.playing())) Conductor.stop();
    // A side screen keeps the song; the library, once it has come in, doesn't.
    if (fullyVisibleScreen() === "index") Crnt.unloadMusic();
  });
  // Undefined until loading is done; meanwhile there is a header but no chart or controls.
  const song = Crnt.song();
  return (
    <div className="musicPage">
      <header className="musicPage-header">
        <a href="/app" className="musicPage-back" aria-label="Back to the library">
          <i className="qmi qmi-arrow-left" aria-hidden />
        </a>
        <h1>{Crnt.musicTitle() ?? "…"}</h1>
      </header>
      <IeNotice />
      {song && (
        <>
          <div className="chart" style={{ "--columns": song.cpl() } as React.CSSProperties}>
            {song.sections.reactive().map((section, index) => (
              <ChartSection key={index} section={section} index={index} />
            ))}
          </div>
          <Controls song={song} />
        </>
      )}
    </div>
  );
});

/**
 * The indexes serve as keys and also as the position: ChartCell compares them with the playing
 * position and passes them to playFrom, so they must count from the song's own sections and cells.
 */
const ChartSection = view(({ section, index }: { section: Section; index: number }) => (
  <section className="songSection">
    {section.name && <h2>{section.name}</h2>}
    <div className="chart-cells">
      {section.cells.map((cell, cellIndex) => (
        <ChartCell
          key={cellIndex}
          section={index}
          cell={cellIndex}
          column={cell.layout.column}
          chord={cell.chordShown.toHtml()}
        />
      ))}
    </div>
  </section>
));

/**
 * The chord is HTML, which the cell inserts as markup. The column counts from 0.
 */
interface ChartCellProps {
  section: number;
  cell: number;
  column: number;
  chord: string;
}

const ChartCell = view(({ section, cell, column, chord }: ChartCellProps) => {
  // A beat redraws two cells, not three hundred.
  const isPlaying = memo(() => {
    // Without a position, the optional call gives undefined, which equals no section number, so
    // position.cell() isn't reached.
    const position = Conductor.displayState.position();
    return Conductor.playing() && position?.section() === section && position.cell() === cell;
  });
  return (
    <button
      type="button"
      className={`ChartCell${isPlaying ? " playing" : ""}`}
      style={{ gridColumnStart: column + 1 }}
      onClick={() => void Conductor.playFrom({ song: 0, round: 0, section, rep: 0, cell, beat: 0 })}
    >
      <Markup tag="span" html={chord} />
    </button>
  );
});

const Controls = view(({ song }: { song: Song }): ReactNode => {
  // Null shows the song's own tempo; a string is what is being typed. Leaving the field applies
  // it, and Enter does so by blurring the field.
  const [tempo, setTempo] = useState<string | null>(null);
  const isPlaying = Conductor.playing();
  // A key ending in "m", such as "Am", offers the minor keys, others the major ones. A song
  // without a heard key counts as C.
  const key = song.keyHeard() ?? "C";
  const keys = key.endsWith("m") ? minorKeys : majorKeys;
  return (
    <footer className="musicPage-controls">
      <button
        type="button"
        className="btn btn-primary btn-lg musicPage-play"
        disabled={!Conductor.ready()}
        onClick={() => (isPlaying ? Conductor.stop() : void Conductor.play())}
      >
        {isPlaying ? "Stop" : Conductor.ready() ? "Play" : "Loading the band…"}
      </button>
      <label>
        <span>Tempo</span>
        <input
          className="form-control"
          inputMode="numeric"
          value={tempo ?? Math.round(song.bpm())}
          onChange={({ currentTarget }) => setTempo(currentTarget.value)}
          onKeyDown={({ key: pressed, currentTarget }) => pressed === "Enter" && currentTarget.blur()}
          onBlur={() => {
            // Null or an emptied field changes nothing. A tempo of 99.6 shows as 100, yet stays
            // 99.6 if somebody only clicks into the field and out again.
            if (tempo) song.prefs.setBpm(tempo);
            setTempo(null);
          }}
        />
      </label>
      <label>
        <span>Key</span>
        <select
          className="form-control"
          value={key}
          onChange={({ currentTarget }) => song.prefs.setKey(currentTarget.value)}
        >
          {keys.map((each) => (
            <option key={each}>{each}</option>
          ))}
        </select>
      </label>
    </footer>
  );
});
