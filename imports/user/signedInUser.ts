/*
 * Reads the signed-in user's id and names through `Account`, naming just the profile fields that
 * are needed.
 */
import { Account } from "../../platform/connection";
import { fullName } from "../lib/names";

/** The signed-in user's id. */
export const authenticated = (): string | null => Account.userId();

export const firstName = (): string | undefined => Account.user("profile.firstName")?.profile?.firstName;

/** Empty without a first name. */
export function userName(): string {
  // The empty object keeps the destructuring from failing while no user is known.
  const { profile } = Account.user("profile.firstName", "profile.lastName") ?? {};
  return profile?.firstName ? fullName(profile.firstName, profile.lastName) : "";
}
