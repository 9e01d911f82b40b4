/*
 * Registers the methods through which pages save, delete, publish and fetch songs and medleys, and
 * keep a user's own attributes of a song. A record to be saved passes a loose check of its id,
 * gets missing times from withTimes, passes the full schema and leaves sentMusic split into id,
 * times and picked content. insertMusic or updateMusic then decides what becomes of it in the
 * store. Reads go through sentSong and sentMedley, which share one OwnerNames per request where
 * several records are sent.
 */
import { z } from "zod";
import { Roles } from "../../imports/roles/Roles";
import { MethodError } from "../../types/MethodError";
import { MedleySchema } from "../../types/schemas/MedleySchema";
import { SongSchema } from "../../types/schemas/SongSchema";
import { SongUserAttributesSchema } from "../../types/schemas/SongUserAttributesSchema";
import { OwnerNames } from "../feed/OwnerNames";
import { sentMedley, sentSong } from "../feed/sentMusic";
import type { MedleyContent } from "../store/Medleys";
import type { SongContent } from "../store/Songs";
import { checked } from "./checked";
import type { MethodContext } from "./MethodContext";
import { method, writingMethod } from "./method";
import { notFound } from "./notFound";
import { readingById } from "./readingById";
import { insertMusic, updateMusic, type SentMusic } from "./saveMusic";

/**
 * Compared with the length of the content's JSON text, so it counts characters, not bytes, and
 * leaves out id and times. Exactly 300,000 still passes.
 */
const largestRecord = 300_000;

const Id = z.string().max(50);
/**
 * Loose, so that fields not named here survive this first check and reach the full schema later.
 */
const NewRecord = z.looseObject({ _id: Id.nullish() });
const ChangedRecord = z.looseObject({ _id: Id });

writingMethod("songs.insert", NewRecord, (context, record) => {
  Roles.checkPermission(context.user, "songs.insert");
  // The page needs the id back, because insertMusic replaces a sent one that is malformed or
  // taken.
  return insertMusic(context, context.store.songs, sentSongRecord(context, record))._id;
});

// Permission is left to updateMusic, which has the stored record to check against. _id is set
// again after the spread because SentMusic leaves it optional while updateMusic demands a string.
writingMethod("songs.update", ChangedRecord, (context, record) =>
  updateMusic(context, context.store.songs, "songs.update", {
    ...sentSongRecord(context, record),
    _id: record._id,
  }),
);

writingMethod("songs.delete", Id, ({ user, store }, id) => {
  const song = store.songs.index(id);
  // A song already gone counts as deleted, so a call sent twice doesn't fail.
  if (!song) return;
  Roles.checkPermission(user, "songs.remove", song);
  for (const medley of store.medleys.withSong(id)) store.medleys.stamp(medley);
  store.songs.remove(id);
});

writingMethod("songs.makePublic", z.object({ songId: Id }), ({ user, store }, { songId }) => {
  Roles.checkPermission(user, "songs.insertPublic");
  // Comes after the permission check, so callers without the right are refused alike whether or
  // not the song exists.
  if (!store.songs.index(songId)) throw notFound("song");
  store.songs.makePublic(songId);
  store.nominations.finish(songId);
});

readingById("songs.fetchMultiple", z.array(Id), ({ store }, ids) => {
  const names = new OwnerNames(store);
  // An id without a song becomes an empty list, which flatMap drops: three ids with one unknown
  // give two songs. Callers must match by _id, not by position.
  return { songs: ids.flatMap((id) => sentSong(store, id, names) ?? []) };
});

readingById("songs.fetchOne", z.object({ songId: Id }), ({ store, visitor }, { songId }) => {
  const song = sentSong(store, songId);
  if (!song) throw notFound("song");
  // Attributes belong to a user, so a signed-out visitor gets the song without them.
  return { song, songUserAttributes: visitor ? store.attributes.find(visitor._id, songId) : undefined };
});

method("songs.fetchSUA", z.object({ songId: Id }), ({ user, store }, { songId }) =>
  store.attributes.find(user._id, songId),
);

writingMethod(
  "songUserAttributes.set",
  z.object({ songId: Id, attributes: SongUserAttributesSchema }),
  ({ user, store }, { songId, attributes }) => {
    // Attributes for an unknown song are dropped without an error.
    if (store.songs.index(songId)) store.attributes.merge(user._id, songId, attributes);
  },
);

writingMethod("medleys.insert", NewRecord, (context, record) => {
  Roles.checkPermission(context.user, "medleys.insert");
  return insertMusic(context, context.store.medleys, sentMedleyRecord(context, record))._id;
});

writingMethod("medleys.update", ChangedRecord, (context, record) =>
  updateMusic(context, context.store.medleys, "medleys.update", {
    ...sentMedleyRecord(context, record),
    _id: record._id,
  }),
);

writingMethod("medleys.delete", Id, ({ user, store }, id) => {
  const medley = store.medleys.index(id);
  if (!medley) return;
  Roles.checkPermission(user, "medleys.remove", medley);
  store.medleys.remove(id);
});

readingById("medleys.fetchMultiple", z.array(Id), ({ store }, ids) => {
  const names = new OwnerNames(store);
  return { medleys: ids.flatMap((id) => sentMedley(store, id, names) ?? []) };
});

readingById("medleys.fetchOneWithSongs", z.object({ medleyId: Id }), ({ store }, { medleyId }) => {
  const names = new OwnerNames(store);
  const medley = sentMedley(store, medleyId, names);
  if (!medley) throw notFound("medley");
  // Nothing is dropped here, unlike in the fetchMultiple methods: songs line up with medleySongs
  // by position, and a song used twice is sent twice.
  return { medley, songs: medley.medleySongs.map(({ _id }) => sentSong(store, _id, names)) };
});

function sentSongRecord(context: MethodContext, record: z.output<typeof NewRecord>): SentMusic<SongContent> {
  const song = checked(SongSchema, withTimes(context, record));
  const { name, tpm, key, timeSignature, sections, band, presetId, notes } = song;
  // Picking the fields one by one keeps whatever else the loose check let through out of the
  // store. A new field of a song must be added here too, or it is lost on saving.
  return sentMusic(record, song, { name, tpm, key, timeSignature, sections, band, presetId, notes });
}

function sentMedleyRecord(
  context: MethodContext,
  record: z.output<typeof NewRecord>,
): SentMusic<MedleyContent> {
  const medley = checked(MedleySchema, withTimes(context, record));
  const { name, customName, bpm } = medley;
  // Entries are picked field by field as well, for the same reason.
  const medleySongs = medley.medleySongs.map((entry) => {
    const { _id, key, reps, bpmX, skipIntros, skipOutros, band, presetId } = entry;
    return { _id, key, reps, bpmX, skipIntros, skipOutros, band, presetId };
  });
  return sentMusic(record, medley, { name, customName, bpm, medleySongs });
}

/**
 * Fills absent or null times from the server's clock before the schema sees them. Both use one
 * instant, so a record sent without either gets equal times.
 */
function withTimes({ clock }: MethodContext, record: Record<string, unknown>): Record<string, unknown> {
  const now = new Date(clock.now());
  return { ...record, createdAt: record.createdAt ?? now, updatedAt: record.updatedAt ?? now };
}

function sentMusic<Content extends { name: string }>(
  record: z.output<typeof NewRecord>,
  { createdAt, updatedAt }: { createdAt: Date; updatedAt: Date },
  content: Content,
): SentMusic<Content> {
  if (JSON.stringify(content).length > largestRecord)
    throw new MethodError("bad-request", `“${content.name}” is too long to be saved`);
  // createdAt is passed on only if the page sent one; the time filled in by withTimes merely
  // served the schema. Without it insertMusic falls back to updatedAt, and updateMusic keeps the
  // stored date.
  return {
    _id: record._id ?? undefined,
    createdAt: record.createdAt ? createdAt : undefined,
    updatedAt,
    content,
  };
}
