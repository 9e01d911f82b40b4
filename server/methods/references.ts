/*
 * Registers the methods for links that users attach to songs, for describing a link, and for
 * nominating songs. Whose a link is hangs on its userId: references.add sets it to the caller or
 * leaves it out for a public link, and references.fetch decides by it who gets to see the link.
 * Nominations are found by song, so there is one at most for a song.
 */
import { z } from "zod";
import { Roles } from "../../imports/roles/Roles";
import { MethodError } from "../../types/MethodError";
import { newRecordId } from "../../types/newRecordId";
import { SongReferenceUrlSchema } from "../../types/schemas/SongReferenceSchema";
import { sentNomination } from "../feed/nominations";
import { describeLink } from "../references/describeLink";
import { method, writingMethod } from "./method";
import { notFound } from "./notFound";

/**
 * Characters of the JSON text of the picked content; exactly 10,000 still passes.
 */
const largestReference = 10_000;

const Id = z.string().max(50);

method("references.fetch", z.object({ songId: Id }), ({ user, store }, { songId }) => {
  const makers = store.songs.makers(songId);
  const seesAll = Roles.userHasRole(user, "admin");
  // Shows links that are public, the caller's own or added by a maker of the song, and to
  // administrators the rest too. Bob's own link to Ann's song thus reaches Bob and administrators,
  // but not Carol.
  const references = store.references
    .ofSong(songId)
    .filter(({ userId }) => !userId || userId === user._id || seesAll || makers.includes(userId));
  return { references, hiddenReferenceIds: store.references.hiddenBy(user._id, songId) };
});

writingMethod(
  "references.add",
  z.object({ reference: SongReferenceUrlSchema, makePublic: z.boolean().nullish() }),
  ({ user, store }, { reference, makePublic }) => {
    Roles.checkPermission(user, "references.insert");
    // Picked one by one so that an _id or userId sent along is never stored.
    const { songId, url, type, alternates, title, artist, instrument, description } = reference;
    const content = { songId, url, type, alternates, title, artist, instrument, description };
    if (JSON.stringify(content).length > largestReference)
      throw new MethodError("bad-request", "This reference is too long to be saved");
    // Asking without the right is no error: the link is saved as the caller's own.
    const isPublic = makePublic && Roles.userHasPermission(user, "references.makePublic");
    const _id = newRecordId();
    // Spreading false adds nothing, so a public link has no userId key at all.
    store.references.insert({ _id, ...content, ...(!isPublic && { userId: user._id }) });
    return _id;
  },
);

writingMethod("references.delete", Id, ({ user, store }, id) => {
  const reference = store.references.find(id);
  // A link already gone counts as deleted, so a repeated call succeeds.
  if (!reference) return;
  Roles.checkPermission(user, "references.remove", reference);
  store.references.remove(id);
});

writingMethod("references.makePublic", Id, ({ user, store }, id) => {
  Roles.checkPermission(user, "references.makePublic");
  store.references.makePublic(id);
});

writingMethod(
  "references.hide",
  z.object({ songId: Id, refId: Id }),
  ({ user, store }, { songId, refId }) => {
    // The link must belong to the song named with it. A pair that doesn't match, or a link that is
    // gone, is ignored without an error.
    if (store.references.find(refId)?.songId === songId) store.references.hide(user._id, songId, refId);
  },
);

method(
  "references.processURL",
  z.object({ url: z.string().max(5000) }),
  ({ user, source, limits, fetchOutside, settings }, { url }) => {
    if (user) limits.use("fetching", source);
    return describeLink(url, fetchOutside, settings.musicLinksUrl);
  },
  { outside: true },
);

method("nominations.fetchForSong", z.object({ songId: Id }), ({ user, store }, { songId }) => {
  // Reading a nomination takes the same right as making one.
  Roles.checkPermission(user, "nominations.insert");
  return sentNomination(store, store.nominations.find(songId));
});

writingMethod("nominations.insert", z.object({ songId: Id }), ({ user, store }, { songId }) => {
  Roles.checkPermission(user, "nominations.insert");
  if (!store.songs.index(songId)) throw notFound("song");
  // A further nomination is quietly ignored, so the first user to nominate stays on record.
  if (!store.nominations.find(songId)) store.nominations.insert(songId, user._id);
});
