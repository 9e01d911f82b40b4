/**
 * Lists the genres and their categories by which built-in presets are grouped, together with the
 * labels and help texts for people to read. Preset rows point here with genreId and
 * genreCategoryId, so the blues preset's "of" and "of-bls" lead to "Other Styles" and "Blues
 * styles". The map at the end holds the same genre objects as the array, keyed by id.
 */
export interface PresetGenreCategory {
  id: string;
  label: string;
  helpText?: string;
}

/**
 * The categories may be empty, as for "flk".
 */
export interface PresetGenre {
  id: string;
  name: string;
  categories: PresetGenreCategory[];
}

/**
 * A row's genreCategoryId should be among the categories of the genre it names. These ids are
 * apart from preset ids even where they look alike: "bg-s" is a category here and a preset in
 * legacyPresets, and "ot" is a genre here and an old preset there.
 */
export const presetGenres: readonly PresetGenre[] = [
  {
    id: "bg",
    name: "Bluegrass",
    categories: [
      {
        id: "bg-n",
        label: "Non-modal bluegrass presets",
        helpText:
          '"Non-modal" means that these work best for either major or minor songs, as opposed to "modal" songs which are written out in a major key but are actually not quite major and not quite minor.',
      },
      {
        id: "bg-m",
        label: "Modal/bluesy bluegrass presets",
        helpText:
          '"Modal" in a bluegrass or old-time context means that although the song or tune may be said to be in a major key, it uses the minor third in the scale at least as much as the major third, so it’s not quite major but not quite minor either.',
      },
      {
        id: "bg-s",
        label: "Basic no-frills preset",
        helpText:
          "This preset has no automatic bass runs, leading notes, mandolin chop accents, or other embellishments. It’s just a simple strumming pattern that works well for a wide variety of songs.",
      },
      { id: "bg-w", label: "Bluegrass waltz presets" },
    ],
  },
  {
    id: "ot",
    name: "Old-Time",
    categories: [
      { id: "ot-n", label: "Old-time presets" },
      { id: "ot-m", label: "Modal old-time presets" },
    ],
  },
  { id: "cn", name: "Country", categories: [{ id: "cn-n", label: "Country presets" }] },
  { id: "flk", name: "Folk", categories: [] },
  { id: "ce", name: "Celtic", categories: [{ id: "ce-cl", label: "Celtic styles (in 4/4 time)" }] },
  {
    id: "jzsw",
    name: "Jazz & Swing",
    categories: [
      { id: "jzsw-n", label: "Basic four-to-the-bar swing rhythms" },
      { id: "jzsw-ws", label: "Western swing rhythms" },
      { id: "jzsw-g", label: "Gypsy jazz rhythms" },
    ],
  },
  { id: "bls", name: "Blues", categories: [{ id: "bls-s", label: "Blues rhythms" }] },
  {
    id: "of",
    name: "Other Styles",
    categories: [
      { id: "of-ca", label: "Canadian styles" },
      { id: "of-eu", label: "European styles" },
      { id: "of-cj", label: "Cajun styles" },
      { id: "of-bls", label: "Blues styles" },
    ],
  },
  { id: "op", name: "Other Pop", categories: [{ id: "op-", label: "TBD" }] },
];

/**
 * Find a genre here by its id; the array is what keeps the order.
 */
export const presetGenresById: ReadonlyMap<string, PresetGenre> = new Map(
  presetGenres.map((genre) => [genre.id, genre]),
);
