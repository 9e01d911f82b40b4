/** The sounding string carries its fret, every other a "+". Strings count from the lowest, which is 0. */
function idOfString(prefix: string, strings: number, index: number, mark: string, kind: string): string {
  return `${prefix}${"+".repeat(index)}${mark}${"+".repeat(strings - 1 - index)} ${kind}`;
}

/** S picked, Z strummed, C choked, L let go, F damped (with the mark "F"). */
export type GuitarSampleKind = "S" | "Z" | "C" | "L" | "F";

export function guitarSampleId(index: number, fret: string, kind: GuitarSampleKind): string {
  return idOfString("g", 6, index, fret, kind);
}

/** Z strummed, C chopped, L let go. */
export function mandolinSampleId(index: number, fret: string, kind: "Z" | "C" | "L"): string {
  return idOfString("m", 4, index, fret, kind);
}

const hex = (fret: number) => fret.toString(16);
const upTo = (last: number) => Array.from({ length: last + 1 }, (_, fret) => hex(fret));
const numbered = (name: string, count: number) =>
  Array.from({ length: count }, (_, i) => `${name}-${String(i + 1).padStart(2, "0")}`);

export const countSampleIds: readonly string[] = [
  ...[1, 2, 3, 4].map((n) => `count-${n}`),
  ...[1, 2, 3, 4].map((n) => `count-${n}-slow`),
  "count-boom",
  "count-chuck",
  "count-primer",
];

const bassLetters = ["g", "d", "a", "e"];

export const bassSampleIds: readonly string[] = [
  ...bassLetters.flatMap((letter) => upTo(5).map((fret) => `bass-${letter}${fret}`)),
  "bass-g6",
  "bass-g7",
  "bass-drop-d",
  ...bassLetters.map((letter) => `bass-stop-${letter}`),
  "bass-stop-1",
  "bass-stop-2",
];

export const bassGhostSampleIds: readonly string[] = bassLetters.flatMap((letter) =>
  [1, 2, 3].map((take) => `bass-ghost-${letter}-${take}`),
);

/** Frets recorded on each string, from string 1 (high E) to 6; "D" is the open string a whole tone down. */
const guitarFrets: Record<string, readonly (readonly string[])[]> = {
  S: [[...upTo(12), "D"], [...upTo(12), "D"], upTo(9), upTo(12), upTo(12), [...upTo(12), "D"]],
  C: [[...upTo(12), "D"], [...upTo(12), "D"], upTo(12), upTo(12), upTo(12), [...upTo(12), "D"]],
  Z: [[...upTo(12), "D"], [...upTo(12), "D"], upTo(12), upTo(12), upTo(12), [...upTo(9), "D"]],
  "Z^": [[...upTo(3), "D"], [...upTo(4), "D"], upTo(4), upTo(4), upTo(3), []],
  "Z^^": [[...upTo(3), "D"], [...upTo(4), "D"], upTo(4), upTo(4), upTo(3), []],
  L: [[...upTo(12), "D"], [...upTo(12), "D"], upTo(12), upTo(12), upTo(12), [...upTo(12), "D"]],
};

function guitarStringIds(kind: string): string[] {
  return guitarFrets[kind]!.flatMap((frets, index) =>
    frets.map((fret) => idOfString("g", 6, 5 - index, fret, kind)),
  );
}

export const guitarStringSampleIds: readonly string[] = ["S", "C", "Z", "Z^", "Z^^"].flatMap(guitarStringIds);

/** A damped string hit by a stroke. */
export const guitarSingleNoiseIds: readonly string[] = [5, 4, 3, 2, 1, 0].map((index) =>
  guitarSampleId(index, "F", "F"),
);

/** Several damped strings hit in one stroke, down (D) or up (U). */
export const guitarStrokeNoiseIds: readonly string[] = [
  ...["++++DD", "++++UU", "+++DD+", "+++DDD", "+++UU+", "+++UUU", "++DD++", "++DDD+", "++DDDD", "++UU++"],
  ...["++UUU+", "++UUUU", "+DDD++", "+DDDD+", "+UUU++", "+UUUU+", "DD++++", "DDD+++", "DDDD++", "UUU+++"],
  "UUUU++",
].map((pattern) => `g${pattern} F`);

/** The fretting hand lets go. */
export const guitarLiftSampleIds: readonly string[] = guitarStringIds("L");

export const mandolinSampleIds: readonly string[] = (["Z", "C", "L"] as const).flatMap((kind) =>
  [0, 1, 2, 3].flatMap((index) => upTo(15).map((fret) => mandolinSampleId(index, fret, kind))),
);

/** Pick noises: down-strokes and up-strokes by velocity, chops by attack. */
export const mandolinNoiseKinds: readonly string[] = [
  ...[0, 1, 2, 3, 4, 5].map((velocity) => `Dv${velocity}`),
  ...[1, 2, 3, 4].map((velocity) => `Umv${velocity}`),
  ...["Utv3", "Utv4", "Cs", "Cn", "Ch"],
];
export const mandolinNoiseTakes = 4;

export function mandolinNoiseId(kind: string, take: number): string {
  return `mF${kind}-${String(take).padStart(3, "0")}`;
}

export const mandolinNoiseSampleIds: readonly string[] = mandolinNoiseKinds.flatMap((kind) =>
  Array.from({ length: mandolinNoiseTakes }, (_, i) => mandolinNoiseId(kind, i + 1)),
);

export const feetSampleIds: readonly string[] = [
  ...numbered("toeL", 7),
  ...numbered("toeR", 6),
  ...numbered("flam", 5),
  ...numbered("bigflam", 2),
  ...numbered("stomp", 5),
];

export const clickSampleIds: readonly string[] = [
  ...["block", "boop", "clap", "clave", "drumstick"].flatMap((sound) => [sound + "D", sound + "U"]),
  ...[1, 2, 3, 4].map((take) => `mechanical${take}`),
  ...["quartz", "snap"].flatMap((sound) => [sound + "D", sound + "U"]),
];

let all: ReadonlySet<string> | undefined;

/** Every sample there is, by id. */
export function allSampleIds(): ReadonlySet<string> {
  return (all ??= new Set([
    ...countSampleIds,
    ...bassSampleIds,
    ...bassGhostSampleIds,
    ...guitarStringSampleIds,
    ...guitarSingleNoiseIds,
    ...guitarStrokeNoiseIds,
    ...guitarLiftSampleIds,
    ...mandolinSampleIds,
    ...mandolinNoiseSampleIds,
    ...feetSampleIds,
    ...clickSampleIds,
  ]));
}

export function hasSample(id: string): boolean {
  return allSampleIds().has(id);
}

/** The sound without its take: takes of one sound differ in the "^" marks at the end. */
export function withoutTake(id: string): string {
  return id.replace(/\^+$/, "");
}

/** The strings that a sample sounds, one character each; absent for samples of no string instrument. */
export function stringPatternOf(id: string): string | undefined {
  return /[0-9a-fD+_]+/.exec(id)?.[0];
}
