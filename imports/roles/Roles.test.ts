/*
 * Tests who is granted what, by ownership, by role and when signed out. A table of cases asks each
 * question for an owner, for a stranger and for an administrator, and the later tests cover roles,
 * refusals and users given by id.
 */
import { afterEach, describe, expect, test } from "vitest";
import { permissionNames } from "./permissionNames";
import { Roles } from "./Roles";

const ann = { _id: "ann" };
/**
 * Neither name is a known role, so they must grant nothing. "constructor" is also a property that
 * plain objects inherit, which a lookup without a check of the name would find.
 */
const bob = { _id: "bob", roles: ["owner", "constructor"] };
const admin = { _id: "root", roles: ["admin"] };
/**
 * Kept so that the replacement made in the last test can be undone, since the tests share one
 * Roles object.
 */
const { findUser } = Roles;

afterEach(() => {
  Roles.findUser = findUser;
});

const songOfAnn = { userId: "ann" };
const listOfAnn = { ownerId: "ann" };
const openListOfAnn = { ownerId: "ann", publiclyEditable: true };

// The owner is ann and the other user bob. A missing record or one without an owner belongs to
// nobody, so even ann is refused.
test.each([
  ["songs.update", songOfAnn, true, false],
  ["songs.remove", { userId: () => "ann" }, true, false],
  ["songs.update", undefined, false, false],
  ["songs.update", {}, false, false],
  ["medleys.remove", songOfAnn, true, false],
  ["lists.update", listOfAnn, true, false],
  ["lists.update", openListOfAnn, true, true],
  ["lists.rename", openListOfAnn, true, false],
  ["lists.remove", openListOfAnn, true, false],
  ["references.remove", songOfAnn, true, false],
  ["songs.insert", undefined, true, true],
  ["songs.updatePublic", {}, false, false],
] as const)("%s of %j: owner %s, another user %s, administrator true", (name, record, owner, other) => {
  expect(Roles.userHasPermission(ann, name, record)).toBe(owner);
  expect(Roles.userHasPermission(bob, name, record)).toBe(other);
  expect(Roles.userHasPermission(admin, name, record)).toBe(true);
});

test("signed out, one can only play", () => {
  // The open list is passed for every permission, which shows that being publicly editable does
  // not help someone who is signed out.
  const granted = permissionNames.filter((name) => Roles.userHasPermission(null, name, openListOfAnn));
  expect(granted).toEqual(["songs.play"]);
});

describe("roles", () => {
  test("each adds its own rights", () => {
    expect(Roles.userHasPermission({ _id: "m", roles: ["metrics"] }, "metrics.view")).toBe(true);
    expect(Roles.userHasPermission({ _id: "m", roles: ["metrics"] }, "impersonate")).toBe(false);
    expect(Roles.userHasRole(admin, { $in: ["metrics", "admin"] })).toBe(true);
    // An administrator has every permission, but holds no role that is not in the record.
    expect(Roles.userHasRole(admin, "metrics")).toBe(false);
    expect(Roles.userHasRole(undefined, "admin")).toBe(false);
  });

  test("a missing right is refused with a code and a sentence", () => {
    expect(() => Roles.checkPermission(ann, "impersonate")).toThrow(
      expect.objectContaining({
        error: "unauthorized",
        reason: "The user has no permission to perform this action",
      }),
    );
    expect(() => Roles.checkPermission(admin, "impersonate")).not.toThrow();
  });

  test("a user id that is not known counts as signed out", () => {
    // Nothing has been set to look up ids yet, so even the administrator's id resolves to no user.
    expect(Roles.userHasPermission("root", "help.admin")).toBe(false);
    Roles.findUser = (id) => (id === "root" ? admin : undefined);
    expect(Roles.userHasPermission("root", "help.admin")).toBe(true);
    // This id is still unknown to the lookup, and so lacks even what every signed-in user may do.
    expect(Roles.userHasPermission("ann", "songs.insert")).toBe(false);
  });
});
