import { Roles } from "../../imports/roles/Roles";
import { MethodError } from "../../types/MethodError";
import { isRecordId, newRecordId } from "../../types/newRecordId";
import type { Identity } from "../store/Songs";
import type { Store } from "../store/Store";
import type { MethodContext } from "./MethodContext";

/** A song or medley as a page sent it, checked. */
export interface SentMusic<Content> {
  _id?: string;
  createdAt?: Date;
  updatedAt: Date;
  content: Content;
}

interface MusicStore<Content> {
  find(id: string): Identity | undefined;
  insert(identity: Identity & { userId: string }, content: Content): void;
  update(identity: Omit<Identity, "userId">, content: Content): Date;
}

/** Saves a new record. Sent again by its owner, it is the same one; an id that others hold is replaced. */
export function insertMusic<Content>(
  { user, store }: MethodContext,
  records: MusicStore<Content>,
  { _id: sentId, createdAt, updatedAt, content }: SentMusic<Content>,
): Identity {
  const present = sentId === undefined ? undefined : records.find(sentId);
  if (present && present.userId === user._id) {
    if (updatedAt <= present.updatedAt) return present;
    return { ...present, updatedAt: records.update({ ...present, updatedAt }, content) };
  }
  const now = new Date(store.clock.now());
  const notInFuture = (time: Date) => (time < now ? time : now);
  const identity = {
    _id: isRecordId(sentId) && isFree(store, sentId) ? sentId : newRecordId(),
    userId: user._id,
    createdAt: notInFuture(createdAt ?? updatedAt),
    updatedAt: notInFuture(updatedAt),
  };
  records.insert(identity, content);
  return identity;
}

/** Gives the time of the last change. An edit made offline outlives a deletion made elsewhere. */
export function updateMusic<Content>(
  context: MethodContext,
  records: MusicStore<Content>,
  permission: "songs.update" | "medleys.update",
  sent: SentMusic<Content> & { _id: string },
): Date {
  const { user } = context;
  const present = records.find(sent._id);
  if (!present) {
    // Under another id it would be a further record with each change.
    if (!isRecordId(sent._id)) throw new MethodError("bad-request", "Id is not valid");
    return insertMusic(context, records, sent).updatedAt;
  }
  Roles.checkPermission(user, permission, present);
  const mayDate = sent.createdAt && Roles.userHasPermission(user, "songs.insertPublic");
  const createdAt = mayDate ? sent.createdAt! : present.createdAt;
  return records.update({ _id: present._id, createdAt, updatedAt: sent.updatedAt }, sent.content);
}

function isFree(store: Store, id: string): boolean {
  // Lists hold songs and medleys by their ids alone.
  return !store.songs.index(id) && !store.medleys.index(id);
}
