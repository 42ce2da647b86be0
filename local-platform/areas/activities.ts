import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import type { Platform } from '../platform';
import { fieldsOf } from '../server/incoming';
import { Refusal } from '../server/route';
import { tokenOf } from '../server/violations';

/**
 * The log of what people do. Signed-out users report too, and a sign-out is reported with the token
 * that it has just ended; only a session that ran out is turned away.
 */
export const activities: Area = {
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.trackActivity,
      open: true,
      answer: ({ server, headers, body }, platform) => {
        const token = tokenOf(server, headers);
        const ended = platform.sessions.issued(token)?.ended;
        if (ended === 'expiry' || (token && !platform.sessions.issued(token))) {
          throw new Refusal(401, 'Your session has ended.');
        }
        const activity = fieldsOf(body) as Record<string, string>;
        checkSecrets(platform, activity);
        platform.world.activities.push(activity);
        return String(platform.world.nextId());
      },
    },
  ],
};

/** Many people read the log, so nobody's password or session may get into it. */
function checkSecrets({ world, sessions, violations }: Platform, activity: object): void {
  const text = JSON.stringify(activity);
  const passwords = world.people.map(({ password }) => password).filter(Boolean);
  // An access key is a password in Base64.
  const accessKeys = passwords.map((password) => Buffer.from(password).toString('base64'));
  const secrets = [...passwords, ...accessKeys, ...sessions.tokens];
  if (secrets.some((secret) => text.includes(secret))) {
    violations.push(`An activity reports a password or a session token: ${text}`);
  }
}
