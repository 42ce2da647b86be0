/*
 * Hands out a new random video token per request without storing it, and refuses a request whose
 * user name is missing or empty with 422.
 */
import { randomUUID } from 'node:crypto';

import { ServerPaths } from '../../src/app/core/constants/server-paths';
import type { Area } from '../area';
import { fieldsOf } from '../server/incoming';
import { Refusal } from '../server/route';

export const video: Area = {
  routes: [
    {
      method: 'POST',
      endpoint: ServerPaths.generateVidyoTocken,
      answer: ({ body }) => {
        if (!fieldsOf(body)['userName']) {
          throw new Refusal(422, 'A video token needs a user name.');
        }
        return { token: `video-${randomUUID()}` };
      },
    },
  ],
};
