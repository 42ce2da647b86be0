/*
 * Works out which roles and people make up the active staff. The map of role names serves the
 * invitations as well as the HTTP route, which sorts it by name, while the GraphQL field returns
 * the people themselves. All of them start from `activeStaff`, so a role held only by people with
 * inactive accounts appears nowhere.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { GraphqlPart } from '../../server/graphql';
import { idsIn } from '../../server/incoming';
import { type Route } from '../../server/route';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { isAtSites } from '../messaging/membership';
import { requireStaff } from '../rights';

/**
 * The caller is checked here, so whatever builds on this list, `staffRoles` included, needs a
 * staff member as `user`.
 */
function activeStaff(world: World, user: Person): Person[] {
  requireStaff(user, 'Only staff can list the staff.');
  return world.people.filter(
    ({ group, account }) => group === AppConstants.staffGroupId && account === 'active',
  );
}

/** The names of the roles that somebody holds, by their ids. */
export function staffRoles(world: World, user: Person): Map<number, string> {
  // Many people share a role, but the map keeps one entry for each id. Should two holders carry
  // different names for the same role, the later person in `world.people` decides.
  return new Map(activeStaff(world, user).map(({ roleId, roleName }) => [roleId, roleName]));
}

export const rolesRoute: Route = {
  method: 'GET',
  endpoint: ApiEndpoints.getUserRolesWithTenants,
  answer: ({ user }, { world }) =>
    [...staffRoles(world, user)]
      .map(([id, name]) => ({ RoleID: String(id), RoleName: name }))
      .sort((a, b) => a.RoleName.localeCompare(b.RoleName)),
};

export const roleStaff: GraphqlPart = {
  endpoint: 'default',
  schema: `
    type RoleBasedStaff { id: ID, displayName: String }
    extend type SessionTenant {
      roleBasedStaffs(
        status: Int
        type: Int
        searchText: String
        selectedBranchId: Int
        roleId: Int
        siteIds: String
      ): [RoleBasedStaff]
    }
  `,
  answers: {
    'SessionTenant.roleBasedStaffs': (
      { roleId, siteIds = '' }: { roleId?: number; siteIds?: string },
      { user },
      { world },
    ) => {
      const asked = idsIn(siteIds);
      // The conditions add up: with `roleId` 3 a person needs role 3 and has to pass the site
      // check too. A missing `roleId`, or 0, lets every role through.
      return activeStaff(world, user)
        .filter((one) => (!roleId || one.roleId === roleId) && isAtSites(asked, one.siteIds))
        .map((one) => ({ id: one.id, displayName: displayName(one) }));
    },
  },
};
