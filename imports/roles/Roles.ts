import { MethodError } from "../../types/MethodError";
import type { PermissionName } from "./permissionNames";
import {
  defaultRolePermissions,
  roleNames,
  rolesAndPermissions,
  standardRolePermissions,
  type OwnedRecord,
  type RoleHolder,
} from "./permissionTables";

/** A user's record, or the id of one that `findUser` knows. */
type UserOrId = RoleHolder | string | null | undefined;

/** Says who may do what, on the client and on the server. */
export const Roles = {
  roles: rolesAndPermissions,
  defaultPermissions: defaultRolePermissions,

  /** Looks up a user by id without making the caller depend on the record. The client sets it at its start. */
  findUser: (_id: string): RoleHolder | undefined => undefined,

  userHasPermission(userOrId: UserOrId, permission: PermissionName, record?: OwnedRecord): boolean {
    const user = resolveUser(userOrId);
    const tables = user
      ? [
          ...rolesOf(user).map((role) => rolesAndPermissions[role]),
          standardRolePermissions,
          defaultRolePermissions,
        ]
      : [defaultRolePermissions];
    return tables.some((table) => {
      const entry = table[permission];
      return typeof entry === "function" ? entry(record, user) : entry === true;
    });
  },

  checkPermission(userOrId: UserOrId, permission: PermissionName, record?: OwnedRecord): void {
    if (!Roles.userHasPermission(userOrId, permission, record))
      throw new MethodError("unauthorized", "The user has no permission to perform this action");
  },

  userHasRole(userOrId: UserOrId, role: string | { $in: readonly string[] }): boolean {
    const held = resolveUser(userOrId)?.roles ?? [];
    return typeof role === "string" ? held.includes(role) : role.$in.some((name) => held.includes(name));
  },
};

function resolveUser(userOrId: UserOrId): RoleHolder | undefined {
  return (typeof userOrId === "string" ? Roles.findUser(userOrId) : userOrId) ?? undefined;
}

function rolesOf(user: RoleHolder) {
  return roleNames.filter((role) => user.roles?.includes(role));
}
