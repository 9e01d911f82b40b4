/*
 * Holds the rights as data: one table for everybody, one for signed-in users and one for each
 * role. An entry is either a plain yes or a rule that looks at the record and the user, such as
 * ownership. Tables only ever add rights, so one cannot take away what another grants.
 */
import { permissionNames, type PermissionName } from "./permissionNames";

/** The record a right is asked for: a song, medley, list or reference, stored or as a loaded model. */
export interface OwnedRecord {
  userId?: string | (() => string | undefined);
  ownerId?: string;
  publiclyEditable?: boolean;
}

export interface RoleHolder {
  _id: string;
  roles?: readonly string[];
}

type PermissionRule = (record: OwnedRecord | undefined, user: RoleHolder | undefined) => boolean;

/** What a table does not name it does not grant. */
export type PermissionTable = Partial<Record<PermissionName, boolean | PermissionRule>>;

/**
 * A loaded model gives its owner through a function, a stored record as a string. Without a user
 * or an owner the answer is no, so two missing ids never count as a match.
 */
const isOwner: PermissionRule = (record, user) => {
  const owner = typeof record?.userId === "function" ? record.userId() : record?.userId;
  return !!user && !!owner && owner === user._id;
};

const isListOwner: PermissionRule = (list, user) => !!user && !!list?.ownerId && list.ownerId === user._id;

export const defaultRolePermissions: PermissionTable = { "songs.play": true };

/** Every signed-in user holds these. */
export const standardRolePermissions: PermissionTable = {
  "songs.play": true,
  "songs.insert": true,
  "songs.updatePrivate": true,
  "medleys.insert": true,
  "lists.insert": true,
  "references.insert": true,
  "songs.update": isOwner,
  "songs.remove": isOwner,
  "medleys.update": isOwner,
  "medleys.remove": isOwner,
  "lists.update": (list, user) => isListOwner(list, user) || list?.publiclyEditable === true,
  "lists.rename": isListOwner,
  "lists.remove": isListOwner,
  "references.remove": isOwner,
};

/**
 * Role names in a user's record that are not listed here are ignored. A name added here needs a
 * table below, or the types do not fit.
 */
export const roleNames = ["admin", "metrics", "impersonator", "contributor"] as const;

export type RoleName = (typeof roleNames)[number];

export const rolesAndPermissions: Record<RoleName, PermissionTable> = {
  admin: Object.fromEntries(permissionNames.map((name) => [name, true])),
  metrics: { "metrics.view": true },
  impersonator: { impersonate: true },
  contributor: { "nominations.insert": true },
};
