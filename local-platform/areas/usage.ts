/*
 * Answers a usage report with status true if its tenant token, user id and event name all match,
 * and with status false otherwise; it stores nothing.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import type { Area } from '../area';
import { fieldsOf } from '../server/incoming';

/** Reports of first sign-ins, by which the enrolment service knows that an invitation worked. */
export const usage: Area = {
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.appUsageWrapper,
      answer: ({ user, body }, { world }) => {
        const { tenantId, appUsage } = fieldsOf(body);
        const { events, userInfo } = fieldsOf(appUsage);
        // The user id is compared as a number, so "34" and 34 both fit user 34, while the tenant
        // token must be equal without conversion.
        const isOurs =
          tenantId === world.tenant.config[ConfigKeys.token] &&
          Number(fieldsOf(userInfo)['userId']) === user.id;
        const isKnown = fieldsOf(events)['eventName'] === AppConstants.appUsageEvent.eventName;
        return isOurs && isKnown
          ? { status: true }
          : { status: false, message: 'The report names another clinic, user or event.' };
      },
    },
  ],
};
