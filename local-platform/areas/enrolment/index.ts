/*
 * Plugs enrolment into the platform as one area: seed data, HTTP routes, a socket event and a
 * GraphQL extension. Most routes go through `staffPost`, which admits staff and hands the parsed
 * body to a handler from a neighbouring module, while the role queries are answered here from
 * `world.roles`. Inviting somebody runs through several endpoints: `enroll` checks the referral
 * code and returns the record with it, `prescribe` reads that code from the record and opens the
 * invitation, and the forms route stores what was submitted. The joining routes then let the
 * invitee in. All of them share the one `World`, so `seed` has to run before a request is
 * answered.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import { tabPrivileges } from '../../../src/app/core/constants/invite-tabs';
import type { Area } from '../../area';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import type { Person } from '../../world/people';
import { grant } from '../../world/settings';
import type { World } from '../../world/world';
import { requireStaff } from '../rights';
import {
  countInvitations,
  enroll,
  prescribe,
  referralCodesOf,
  signUpAtEnrolmentSite,
} from './invitations';
import { sendNotification } from './contacts';
import type { Fields } from './fields';
import { joiningRoutes } from './joining';
import { seedEnrolment, type Role } from './records';
import { kindOfType, requireAnyRight, requireRight } from './rights';
import { checkBeforeAdding, checkStaff } from './user-checks';
import { createUser, deleteUser, signUp } from './users';

/**
 * The handler gets the world, the signed-in user and the body's fields, in the order that
 * functions such as `enroll` and `prescribe` declare, so they can be passed in directly. Whatever
 * it returns is the answer.
 */
function staffPost(
  endpoint: string,
  answer: (world: World, user: Person, fields: Fields) => unknown,
): Route {
  return {
    method: 'POST',
    endpoint,
    answer: ({ user, body }, { world }) => {
      // Staff are checked before the body is read. Finer rights, such as which kind of user
      // somebody may invite, are left to the handler.
      requireStaff(user);
      return answer(world, user, fieldsOf(body));
    },
  };
}

/**
 * Each privilege key is tied to a test on a role. With the seeded roles, the first keeps all but
 * the two delegated ones, 22 and 23, and the second keeps just the provider, 21, since an empty or
 * unset `delegatesTo` fails it.
 */
const holdsPrivilege = new Map<string, (role: Role) => boolean>([
  [AppConstants.privilegeKey.allowEnrollmentInitiation, (role) => !role.isDelegated],
  [AppConstants.privilegeKey.allowDelegation, (role) => !!role.delegatesTo?.length],
]);

/** Adding and inviting people, and the servers that an invitation passes. */
export const enrolment: Area = {
  seed: (world) => {
    seedEnrolment(world);
    const { add, invite } = tabPrivileges;
    // The scheduler gets the add and invite privileges of each tab, so the checks in
    // `requireRight` pass for that role whatever the kind of user.
    grant(world, 'scheduler', ...Object.values(add), ...Object.values(invite));
    // The address holds the port, which is known only once the platform listens.
    let changed: string | undefined;
    // A getter works the address out at each read, so seeding does not need the port yet. Once
    // something assigns the setting, `changed` holds that value and wins from then on. It is
    // enumerable so that copying or serializing the config includes it.
    Object.defineProperty(world.tenant.config, ConfigKeys.wpEnrollUrl, {
      enumerable: true,
      get: () => changed ?? new URL(world.links.to('enrolment')).origin,
      set: (url: string) => (changed = url),
    });
  },
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getTenantRolesByPrivilege,
      answer: ({ user, query }, { world }) => {
        requireStaff(user);
        // A key outside the map gets a 422 rather than an empty list, which would look like a
        // clinic without such roles.
        const holds = holdsPrivilege.get(query['privilegeKey']);
        if (!holds) throw new Refusal(422, 'There is no such privilege.');
        return world.roles
          .filter(holds)
          .map(({ id, name, group }) => ({ id: String(id), name, vorabel_role_id: String(group) }));
      },
    },
    {
      method: 'GET',
      endpoint: ApiEndpoints.checkStaffExist,
      answer: ({ user, query }, { world }) => {
        requireStaff(user);
        return checkStaff(world, query);
      },
    },
    staffPost(ApiEndpoints.checkUserExist, (world, user, fields) => {
      // Any one of the add rights is enough for this lookup; the forms route below asks for the
      // right to the very kind of user.
      requireAnyRight(user, 'add');
      return checkBeforeAdding(world, fields);
    }),
    staffPost(ApiEndpoints.saveVirtualUser, createUser),
    staffPost(ApiEndpoints.signupApi, signUp),
    staffPost(ApiEndpoints.deleteUser, deleteUser),
    staffPost(ApiEndpoints.inviteExistsWrapper, (world, _user, fields) => ({
      count: countInvitations(world, fields),
    })),
    staffPost(ApiEndpoints.referralCodesWrapper, referralCodesOf),
    staffPost(ApiEndpoints.enrollWrapper, enroll),
    { ...staffPost(ApiEndpoints.prescribe, prescribe), server: 'hooks', prefix: '/hook/web/' },
    staffPost(ApiEndpoints.formsWrapper, (world, user, fields) => {
      // The user type sits two levels down, in `send.userInfo`. An unknown type or a missing right
      // throws here, before anything is stored.
      const { userType } = fieldsOf(fieldsOf(fields['send'])['userInfo']);
      requireRight(user, 'invite', kindOfType(userType));
      world.enrolmentSubmissions.push(fields);
      return { status: AppConstants.statusSuccess };
    }),
    {
      method: 'POST',
      endpoint: ApiEndpoints.sendNotificationEmail,
      version: 'v5',
      answer: ({ user, body }, { world }) => sendNotification(world, user, fieldsOf(body)),
    },
    {
      method: 'POST',
      server: 'enrolment',
      endpoint: ServerPaths.signUp,
      open: true,
      answer: ({ body }, { world }) => signUpAtEnrolmentSite(world, fieldsOf(body)),
    },
    ...joiningRoutes,
  ],
  events: {
    // For the clinic's desktop worklists, which have no stand-in here.
    [SocketEvents.enrollmentUserLogin]: () => undefined,
  },
  graphql: [
    {
      endpoint: 'default',
      schema: `
        type DelegatedRole { id: ID, vorabelRoleId: Int, displayName: String }
        type Delegation { delegatedRole: DelegatedRole }
        extend type SessionTenant { delegatedRoles(roleId: Int): [Delegation] }
      `,
      answers: {
        'SessionTenant.delegatedRoles': ({ roleId }: { roleId?: number }, { user }, { world }) => {
          requireStaff(user);
          // An unknown role, or one that delegates to nobody, yields an empty list. Role 21 yields
          // 22 and 23. Ids stay numbers here, whereas the privilege route above sends them as
          // text.
          const ids = world.roles.find(({ id }) => id === roleId)?.delegatesTo ?? [];
          return world.roles
            .filter(({ id }) => ids.includes(id))
            .map(({ id, name, group }) => ({
              delegatedRole: { id, vorabelRoleId: group, displayName: name },
            }));
        },
      },
    },
  ],
};
