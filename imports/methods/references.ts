/*
 * Typed stubs for a song's references: fetching, adding, deleting, hiding, publishing and
 * describing a link. Some take an object and others a bare id, so the argument's shape has to be
 * checked for each call.
 */
import type { LinkDescription } from "../../types/LinkDescription";
import type { SongReference } from "../../types/SongReference";
import { makeStub } from "./makeStub";

export interface FetchedReferences {
  references: SongReference[];
  /**
   * Ids come apart from the references, so the caller has to match the two itself.
   */
  hiddenReferenceIds: string[];
}

export const rpcFetchReference = makeStub<{ songId: string }, FetchedReferences>("references.fetch");
/** Gives the new reference's id. */
export const rpcAddReference = makeStub<
  { reference: Omit<SongReference, "_id">; makePublic?: boolean },
  string
>("references.add");
/** Takes the reference's id itself. */
export const rpcDeleteReference = makeStub<string>("references.delete");
/**
 * Needs the song's id as well as the reference's.
 */
export const rpcHideReference = makeStub<{ songId: string; refId: string }>("references.hide");
/** Takes the reference's id itself. */
export const rpcMakeReferencePublic = makeStub<string>("references.makePublic");
export const rpcProcessReferenceURL = makeStub<{ url: string }, LinkDescription>("references.processURL");
