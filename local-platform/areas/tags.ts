/*
 * Serves the tenant's tags with a fixed font colour and an empty meta object as JSON text.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import { Refusal } from '../server/route';
import type { Tag } from '../world/tags';

export const tags: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getAlltags,
      answer: ({ query }, { world }) => {
        // A missing id becomes NaN, which equals no tenant, and is refused too.
        if (Number(query['patientTenantId']) !== world.tenant.id) {
          throw new Refusal(403, 'These tags belong to another organisation.');
        }
        return world.tags.map(onTheWire);
      },
    },
  ],
};

function onTheWire(tag: Tag) {
  return { ...tag, fontColor: '#16282e', meta: '{}' };
}
