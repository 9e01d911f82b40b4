import type { SongList } from "../../types/SongList";

/** "Soldier's Joy [in D]" is the title "Soldier's Joy" with the label "in D". */
export function splitSongLabel(name: string): { title: string; label?: string } {
  const match = /^(.+?) +\[(.+)\]$/s.exec(name);
  return match ? { title: match[1]!, label: match[2]! } : { title: name };
}

/** Either name may be missing. */
export function fullName(first?: string, last?: string): string {
  return `${first ?? ""} ${last ?? ""}`.trim();
}

/** After these, "A" is the note and no article. */
const wordsAfterNoteName =
  "and|backing|backup|arpeggio|blues|changes|chord|chords|dorian|drone|flat|jam|key|lick|licks|lydian|mixo|" +
  "mixolydian|major|minor|modal|pentatonic|practice|progression|progressions|rhythm|rhythms|exercise|" +
  "exercises|etude|etudes|scale|scales|shuffle|to|tuning|vamp|zu";
const endOfWord = "(?![\\p{L}\\p{N}_])";
const movableArticles = [
  new RegExp(
    `^(a) (?!(?:${wordsAfterNoteName})${endOfWord}|i|[\\p{L}\\p{N}_]${endOfWord}|\\P{L}.*[\\p{L}\\p{N}_])(.+)$`,
    "isu",
  ),
  /^(an) ([aeiou].*)$/is,
  /^(the) (.+)$/is,
];

/** "The Long Road" becomes "Long Road, The". */
export function putArticleAtEnd(name: string): string {
  return movableArticles.reduce((result, pattern) => result.replace(pattern, "$2, $1"), name);
}

export function makeSongNameForSorting(name: string): string {
  return withNumbersInOrder(putArticleAtEnd(name).toLocaleLowerCase());
}

export function makeListNameForSorting(name: string): string {
  return withNumbersInOrder(name.toLocaleLowerCase().replace(/^the (.+)$/s, "$1, the"));
}

/** Puts a character before each number that grows with its length, so that 9 comes before 10. */
function withNumbersInOrder(text: string): string {
  return text.replace(
    /\d+/g,
    (digits) => `${String.fromCharCode(33 + Math.min(92, digits.length))} ${digits}`,
  );
}

/** Sorts the songs in place, unless the list keeps an order of its own. */
export function sortList(list: Pick<SongList, "songs" | "sortMethod"> | undefined): void {
  if (!list || (list.sortMethod ?? "a") !== "a") return;
  const keys = new Map(list.songs.map((song) => [song, makeSongNameForSorting(song.name)]));
  list.songs.sort((a, b) => keys.get(a)!.localeCompare(keys.get(b)!));
}
