/*
 * Makes the one shared handle through which medley index records are read.
 */
import { connection } from "../../platform/connection";
import type { MedleyIndexRecord } from "../../types/SerializedMedley";

export const MedleysCollection = connection.collection<MedleyIndexRecord>("medleys");
