/*
 * Answers the count request with only the kinds of number that the query names. Messages come as
 * one total and forms as one number for each worklist, both worked out from the world at each
 * request.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import type { Person } from '../world/people';
import type { World } from '../world/world';
import { worklistOf, type Worklist } from './forms/entries';
import { unreadTotal } from './messaging/inbox-list';

/** The numbers on the home page. This server writes its numbers as text. */
export const counts: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.messageFormCount,
      answer: ({ user, query }, { world }) => {
        // Without a type this is [''], which matches neither kind, and the answer is an empty
        // object.
        const types = (query['type'] ?? '').split(',');
        return {
          ...(types.includes('messages') && { messages: String(unreadTotal(world, user)) }),
          ...(types.includes('forms') && { forms: formCounts(world, user) }),
        };
      },
    },
  ],
};

function formCounts(world: World, user: Person): Record<Worklist, string> {
  // The worklist depends on the user, so one form can count differently for two people.
  const count = (worklist: Worklist) =>
    String(world.forms.filter((form) => worklistOf(world, form, user) === worklist).length);
  return {
    pending: count('pending'),
    completed: count('completed'),
    archived: count('archived'),
    draft: count('draft'),
  };
}
