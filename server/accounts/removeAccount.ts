import type { Store } from "../store/Store";

/**
 * Removes a user and what belongs to nobody else. Songs, medleys and lists keep the owner's id, since without
 * one they would be public; they only lose the name.
 */
export function removeAccount(store: Store, user: string, email: string): void {
  store.lists.forgetMember(user);
  store.attributes.forgetUser(user);
  store.references.forgetUser(user);
  store.tokens.removeAllOf(user);
  store.codes.spend(email);
  store.visits.makeAnonymous(user);
  store.signIns.endAllOf(user);
  store.users.remove(user);
}
