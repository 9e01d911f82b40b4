/*
 * Makes a short valid-looking song with a new id for each call; given members replace the defaults
 * whole, so passing `sections` drops the default measures.
 */
import { newRecordId } from "../../types/newRecordId";
import type { SerializedSong } from "../../types/SerializedSong";

/** A small song as the editor sends it. */
export function songRecord(members: Partial<SerializedSong> = {}): SerializedSong & { _id: string } {
  return {
    _id: newRecordId(),
    name: "Cluck Old Hen",
    key: "Am",
    timeSignature: "4/4",
    tpm: 200,
    sections: [{ repetitions: 2, lineLengths: [2], measures: [{ chord: "Am" }, { chord: "G" }] }],
    ...members,
  } as SerializedSong & { _id: string };
}
