import { silentMP3 } from "./silentMP3";

/** 20 ms of silence. */
const opus =
  "T2dnUwACAAAAAAAAAABirAIcAAAAAGQowAoBE09wdXNIZWFkAQE4AYC7AAAAAABPZ2dTAAAAAAAAAAAAAGKsAhwBAAAARSE27AGnT3B1c1RhZ3MfAAAAbGlib3B1cyAxLjMuMSwgbGlib3B1c2VuYyAwLjIuMQIAAAAjAAAARU5DT0RFUj1vcHVzZW5jIGZyb20gb3B1cy10b29scyAwLjJNAAAARU5DT0RFUl9PUFRJT05TPS0tYml0cmF0ZSA2IC0tZGlzY2FyZC1jb21tZW50cyAtLWRpc2NhcmQtcGljdHVyZXMgLS1wYWRkaW5nIDBPZ2dTAAT4BAAAAAAAAGKsAhwCAAAAeoTpHgIHBggL5jsjq2AICKyzDsY=";

/** The smallest files that show whether a format can be decoded. */
export const probeFiles: ReadonlyMap<string, () => Uint8Array<ArrayBuffer>> = new Map([
  ["mp3", () => silentMP3(0.1)],
  ["opus", () => Uint8Array.from(atob(opus), (character) => character.charCodeAt(0))],
]);
