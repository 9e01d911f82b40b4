/*
 * Makes the one shared handle for users' song attributes, looked up by song id.
 */
import { connection } from "../../platform/connection";
import type { SongUserAttributesRecord } from "../../types/SongUserAttributes";

export const SUACollection = connection.collection<SongUserAttributesRecord>("songUserAttributes");
