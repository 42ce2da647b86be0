/*
 * Hands a sign-in from outside to the partner system or to the identity provider, depending on one
 * field of the body, and opens a session for whoever that side names. On both ways a request with
 * the action config gets settings instead of a session.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import { fieldsOf } from '../server/incoming';
import { userRecord } from '../world/user-record';
import { providerSettings, providerUser } from './identity-provider';
import { partnerSettings, partnerSignIn } from './partner-system';

/** One endpoint serves everybody whom another system authenticates; the fields tell who asks for what. */
export const outsideSignIn: Area = {
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.chatWindowWrapperAuthenticateForgerok,
      open: true,
      answer: (call, { world, sessions }) => {
        const fields = fieldsOf(call.body);
        if (fields['loginplatform'] !== 'idpclient') {
          return fields['action'] === 'config'
            ? partnerSettings(world, call)
            : partnerSignIn(world, call, (person) => sessions.open(person).token);
        }
        // The identity provider's action stands in the query, the partner's in the body.
        if (call.query['action'] === 'config') return providerSettings(world, call);
        const person = providerUser(world, call);
        return person?.account === 'active'
          ? userRecord(world, person, sessions.open(person).token)
          : { status: 0, message: 'Your organization has not signed you in.' };
      },
    },
  ],
};
