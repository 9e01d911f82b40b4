import type { SerializedSong } from "../../types/SerializedSong";
import { provideChartServices } from "../chart/ChartServices";
import type { ChartServices } from "../chart/ChartServices";
import { Song } from "../chart/Song";
import type { SongOptions } from "../chart/Song";
import { chartFromText } from "./chartFromText";
import { stubChartServices } from "./stubChartServices";

export interface BuildSongOptions extends Omit<SongOptions, "songData"> {
  /** Fields of the stored song. Without them it is in C and 4/4. */
  data?: Partial<SerializedSong>;
  /** What the test wants to be there, over stand-ins that do nothing. */
  services?: Partial<ChartServices>;
}

/** A song from text such as "G C | D7 . || x2" (see `chartFromText`), in plain Node with nothing around it. */
export function buildSong(chart: string, { data, services, ...options }: BuildSongOptions = {}): Song {
  const loaded: Song[] = [];
  provideChartServices(stubChartServices({ loadedSongs: () => loaded, ...services }));
  const songData = { name: "Test", key: "C", sections: chartFromText(chart), ...data } as SerializedSong;
  const song = new Song({ songData, ...options });
  loaded.push(song);
  return song;
}
