/*
 * Keeps the tags by which people are sorted and answers searches over them. The seed assigns
 * `world.userTags` and gives some of the ids to two people, and the route filters that same array
 * on each request. `addUserTag` appends to it, so the seed has to come first.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { Area } from '../../area';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { isInPatientGroup } from '../../world/patient-access';
import type { World } from '../../world/world';

/** A word by which staff sort people; `world.tags` are for messages. */
export interface UserTag {
  id: number;
  name: string;
  /** The user group whose people can have it. */
  group: number;
}

declare module '../../world/world' {
  interface World {
    userTags: UserTag[];
  }
}

const { patientGroupId, staffGroupId, partnerGroupId } = AppConstants;

/** @public */
export function addUserTag(world: World, fields: Partial<UserTag> = {}): UserTag {
  // The id is taken before the object is built because the default name contains it. The given
  // fields are spread last and win, even over the id.
  const id = world.nextId();
  return added(world.userTags, { id, name: `Tag ${id}`, group: patientGroupId, ...fields });
}

export const userTags: Area = {
  seed: (world) => {
    world.userTags = [
      { id: 601, name: 'Antibiotics', group: patientGroupId },
      { id: 602, name: 'Fall risk', group: patientGroupId },
      { id: 603, name: 'Needs an interpreter', group: patientGroupId },
      { id: 611, name: 'Night shift', group: staffGroupId },
      { id: 612, name: 'Pediatrics', group: staffGroupId },
      { id: 621, name: 'Weekend cover', group: partnerGroupId },
    ];
    world.person(103).userTagIds = [602, 601];
    world.person(131).userTagIds = [603];
  },
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getUserTags,
      answer: ({ user, query }, { world }) => {
        if (isInPatientGroup(user)) throw new Refusal(403, 'These tags are for staff.');
        const wanted = (query['searchText'] ?? '').trim().toLowerCase();
        // A missing `userGroup` becomes NaN, which equals no group, so the answer is an empty
        // list. An empty search text is part of every name and filters nothing.
        return world.userTags
          .filter(({ group }) => group === Number(query['userGroup']))
          .filter(({ name }) => name.toLowerCase().includes(wanted))
          .map(({ id, name }) => ({ id: String(id), tag_name: name }));
      },
    },
  ],
};
