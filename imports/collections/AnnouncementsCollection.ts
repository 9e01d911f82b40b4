/*
 * Makes the one shared handle through which announcement records are read.
 */
import { connection } from "../../platform/connection";
import type { Announcement } from "../../types/Announcement";

export const AnnouncementsCollection = connection.collection<Announcement>("announcements");
