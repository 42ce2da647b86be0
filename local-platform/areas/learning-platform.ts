import { randomUUID } from 'node:crypto';

import { choicePage } from '../server/choice-page';
import { Answer, Refusal } from '../server/route';

/**
 * Some organisations send their people through the learning platform before their own sign-in. The
 * identity service leads there; nobody redeems the code that comes back.
 */
export function learningPage(query: Record<string, string>): Answer {
  const { idp, redirect_uri: redirectUri, state } = query;
  if (idp !== 'learning') throw new Refusal(400, 'No such identity provider.');
  if (!/^[\w-]{43}$/.test(query['code_challenge'] ?? '')) {
    throw new Refusal(400, 'A code challenge is required.');
  }
  return choicePage('Learning platform', 'Your courses are waiting.', [
    {
      label: 'Sign in to learn',
      url: `${redirectUri}?${new URLSearchParams({ code: randomUUID(), state })}`,
    },
  ]);
}
