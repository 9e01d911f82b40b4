/*
 * Typed stubs for two server methods without arguments: one gives users and songs together, the
 * other a list of user counts, each with its year and month.
 */
import type { SongIndexRecord } from "../../types/SongIndexRecord";
import type { UserDocument } from "../../types/UserDocument";
import { makeStub } from "./makeStub";

export interface GodModeData {
  /**
   * Picked from the full document type, so a change of these members there shows up here.
   */
  users: Pick<UserDocument, "_id" | "emails" | "createdAt" | "roles" | "profile">[];
  songs: SongIndexRecord[];
}

export interface MonthOfUsers {
  year: number;
  /** 1 to 12. */
  month: number;
  activeUsers: number;
}

export const rpcDownloadGodModeData = makeStub<void, GodModeData>("godModeData");
export const rpcGetMonthlyActiveUsers = makeStub<void, MonthOfUsers[]>("getMonthlyActiveUsers");
