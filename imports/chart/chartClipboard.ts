import { getLocalStorageSafe, setLocalStorageSafe } from "../../platform/device";
import type { SerializedCell } from "../../types/SerializedSong";
import { cellsFromRecords } from "./cellsFromRecords";
import { chartServices } from "./ChartServices";

const storageKey = "qm.clipboard";

interface ChartClipboard {
  majorVersion: string;
  cells: SerializedCell[];
}

/** The copied cells, kept on the device for other songs; another major version finds it empty. */
export const chartClipboard = {
  read(): SerializedCell[] {
    try {
      const clipboard = JSON.parse(getLocalStorageSafe(storageKey) || "null") as ChartClipboard | null;
      if (!clipboard || String(clipboard.majorVersion) !== majorVersion()) return [];
      // A damaged clipboard must show before an edit has begun.
      cellsFromRecords(clipboard.cells);
      return clipboard.cells;
    } catch {
      return [];
    }
  },

  write(cells: SerializedCell[]): void {
    const clipboard: ChartClipboard = { majorVersion: majorVersion(), cells };
    setLocalStorageSafe(storageKey, JSON.stringify(clipboard));
  },
};

function majorVersion(): string {
  return chartServices().clientVersion().split(".")[0]!;
}
