/*
 * Connects the availability paths of the visits service with their functions: the plain path lists
 * and creates, the one with a key reads and changes. Reading and changing both fetch the block
 * through the same check of the caller's rights.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { Area } from '../../area';
import { fieldsOf } from '../../server/incoming';
import { visitRoute } from '../visits';
import { requireAvailability } from './blocks';
import { changeAvailability, createAvailability } from './changes';
import { seedDemoAvailability } from './demo-availability';
import { availabilityRecord, listAvailability } from './list';

const all = ApiEndpoints.availability;
const one = `${all}/{key}`;

export const availability: Area = {
  seed: (world) => {
    // The list must exist before the seed adds its blocks to it.
    world.availability = [];
    seedDemoAvailability(world);
  },
  routes: [
    visitRoute('GET', all, (call, { world }) => listAvailability(call, world)),
    visitRoute('POST', all, ({ user, body }, { world }) =>
      createAvailability(world, user, fieldsOf(body)),
    ),
    visitRoute('GET', one, ({ params, user }, { world }) =>
      availabilityRecord(requireAvailability(world, params['key'], user)),
    ),
    visitRoute('PUT', one, ({ params, user, body }, { world }) => {
      // Deletions arrive here too, told apart by the action in the body.
      const block = requireAvailability(world, params['key'], user);
      return changeAvailability(world, user, block, fieldsOf(body));
    }),
  ],
};
