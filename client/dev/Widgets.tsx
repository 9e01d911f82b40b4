import type { ReactNode } from "react";
import { ControlSamples } from "./ControlSamples";
import { LookSamples } from "./LookSamples";
import { OverlaySamples } from "./OverlaySamples";
import "./widgets.css";

/** Every shared widget in its states: screens are put together from these. */
export default function Widgets(): ReactNode {
  return (
    <main className="widgetsPage">
      <h1>Widgets</h1>
      <ControlSamples />
      <OverlaySamples />
      <LookSamples />
    </main>
  );
}
