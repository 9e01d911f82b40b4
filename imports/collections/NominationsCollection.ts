/*
 * Makes the one shared handle through which song nominations are read.
 */
import { connection } from "../../platform/connection";
import type { Nomination } from "../../types/Nomination";

export const NominationsCollection = connection.collection<Nomination>("nominations");
