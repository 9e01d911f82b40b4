/*
 * Lists the songs, filtered by the search in the address, with a link to each. Mounting subscribes
 * to the public and private songs; readSongs takes whatever has reached the collection, sorts it
 * and prepares it for searching. Typing writes the search to the router's query, from which the
 * next render computes the list. An empty list is explained by whether the subscriptions are
 * ready.
 */
import { useEffect, useState } from "react";
import { SongsCollection } from "../../../imports/collections/SongsCollection";
import { makeSongNameForSorting, splitSongLabel } from "../../../imports/lib/names";
import { stringToLowercaseAlpha } from "../../../imports/lib/text";
import { connection } from "../../../platform/connection";
import { Modal } from "../../../platform/dialogs";
import { memo } from "../../../platform/reactive";
import { router } from "../../../platform/router";
import { view } from "../../../platform/views";

/**
 * The title and label are for display; searchText comes from the whole name, so a search also
 * finds words of the label.
 */
interface Row {
  id: string;
  title: string;
  label?: string;
  searchText: string;
}

function readSongs(): Row[] {
  // The sort key is computed once per song before sorting, instead of twice in each comparison.
  return SongsCollection.find({}, { fields: ["name"] })
    .map(({ _id, name }) => ({ id: _id, name, sortKey: makeSongNameForSorting(name) }))
    .sort((a, b) => a.sortKey.localeCompare(b.sortKey))
    .map(({ id, name }) => ({ id, ...splitSongLabel(name), searchText: stringToLowercaseAlpha(name) }));
}

/** The songs of the library, to open one. */
export const IndexPage = view(() => {
  // The state holds a function. React calls a function given to useState or its setter, hence the
  // extra arrow here and in setReady.
  const [ready, setReady] = useState<() => boolean>(() => () => false);
  useEffect(() => {
    const subscriptions = ["songs.public", "songs.private"].map((name) => connection.subscribe(name));
    // Both subscriptions have to be ready before an empty list means that nothing matches; until
    // then it says the library is loading.
    setReady(() => () => subscriptions.every((each) => each.ready()));
    return () => subscriptions.forEach((each) => each.stop());
  }, []);
  // An empty "search" still wins over "q", because ?? passes over only null and undefined.
  const search = router.query("search") ?? router.query("q") ?? "";
  // The search goes through the same function as the names, so the two can be compared. Each word
  // has to occur somewhere in the name, in any order and also inside longer words. An empty search
  // gives no words, and every() on an empty list is true, so all songs stay.
  const words = stringToLowercaseAlpha(search).split(" ").filter(Boolean);
  const songs = readSongs().filter(({ searchText }) => words.every((word) => searchText.includes(word)));
  return (
    <div className="indexPage">
      <header className="indexPage-header">
        <button
          type="button"
          className="indexPage-menuButton"
          aria-label="Main menu"
          onClick={() => Modal.show("sidePanel", { template: "indexPageMenu", class: "sidePanel--mainMenu" })}
        >
          <i className="qmi qmi-menu" aria-hidden />
        </button>
        <h1 className="indexPage-brand" aria-label="Quaver Mill">
          <svg viewBox="0 0 4642 781" aria-hidden>
            <use href="#qmBrandType" />
          </svg>
        </h1>
        <input
          type="search"
          className="form-control indexPage-search"
          placeholder="Search songs"
          aria-label="Search songs"
          defaultValue={search}
          onChange={({ currentTarget }) =>
            router.setQuery({ search: currentTarget.value || null, q: null }, { replace: true, quiet: true })
          }
        />
      </header>
      <ul className="indexPage-songs">
        {songs.map(({ id, title, label }) => (
          <li key={id}>
            <a href={router.pathFor("show-song", { songId: id })}>
              {title}
              {label && <small>{label}</small>}
            </a>
          </li>
        ))}
      </ul>
      {songs.length === 0 && (
        <p className="indexPage-empty" role="status">
          {memo(ready) ? "No song goes by that name." : "Loading the library…"}
        </p>
      )}
    </div>
  );
});
