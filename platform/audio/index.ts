export { BackgroundTicker } from "./BackgroundTicker";
export { decodeAudio } from "./decodeAudio";
export { makeAudioContext } from "./makeAudioContext";
export { ManualTicker } from "./ManualTicker";
export { pageSeconds } from "./pageSeconds";
export type { MakeTicker, Ticker } from "./Ticker";
