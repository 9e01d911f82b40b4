/*
 * Draws the frame around a side page and renders the named template in its body. The page talks to
 * the frame through its data: calling setTitle re-renders the heading here, and active tells it
 * whether the side screen is the current one. Until a title is set, the heading is empty.
 */
import { useMemo, useState } from "react";
import { router } from "../../../platform/router";
import { Template, view } from "../../../platform/views";
import { activeScreen } from "./screens";

/** The frame of every side screen: Back, and the title that the page inside sets. */
export const SidePageLayout = view(({ template }: { template?: string }) => {
  const [title, setTitle] = useState("");
  // Made once, so a title change re-renders the frame without handing the page a new data object.
  const data = useMemo(() => ({ setTitle, active: () => activeScreen() === "side" }), []);
  // Back follows the address and not the history: with a songId it opens that song, otherwise the
  // index.
  const goBack = () => {
    const songId = router.current()?.params.songId;
    if (songId) router.go("show-song", { songId });
    else router.go("song-index");
  };
  return (
    <div className="sidePageLayout">
      <header className="sidePageLayout-header">
        <button
          type="button"
          className="sidePageLayout-back js-backAction"
          aria-label="Back"
          onClick={goBack}
        >
          <i className="qmi qmi-arrow-left" aria-hidden />
          <span>Back</span>
        </button>
        <h1 className="sidePageLayout-title">{title}</h1>
      </header>
      <div className="sidePageLayout-body">{template && <Template name={template} data={data} />}</div>
    </div>
  );
});
