/** The only place that creates an audio context; what plays takes any `BaseAudioContext`. */
export function makeAudioContext(options?: AudioContextOptions): AudioContext {
  const Context =
    window.AudioContext ?? (window as { webkitAudioContext?: typeof AudioContext }).webkitAudioContext;
  if (!Context) throw new Error("This browser has no web audio");
  return new Context(options);
}
