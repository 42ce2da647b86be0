/*
 * Tells a client whose session its token belongs to, and ends that session on logout. Both routes
 * work on the session that the call came with. Logout ends it first and then cuts the sockets that
 * hold this very session object, so sockets of the same person's other sessions are not matched.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import { userRecord } from '../world/user-record';
import { isUpdateAvailable } from './configuration';

export const session: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getUserSessionDataByToken,
      answer: (call, { world }) => ({
        status: 200,
        response: {
          ...userRecord(world, call.user, call.session.token),
          updateAvailable: isUpdateAvailable(world, call),
        },
      }),
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.logout,
      answer: ({ session: ended }, { sessions, sockets }) => {
        sessions.end(ended, 'logout');
        sockets.disconnect((client) => client.session === ended);
        return { status: 0 };
      },
    },
  ],
};
