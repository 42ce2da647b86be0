import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Privileges } from '../../../src/app/core/constants/privileges';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { demoAccounts, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { addMinutes, type Series } from '../visits/series';
import { holds, newKey } from '../visits/visits';

/** `value` is what forms send; filters name a kind by its key. White text stands on the colour. */
export const kinds = {
  available: {
    value: AppConstants.availabilityTypes[0].value,
    name: 'Available',
    color: '#1d7044',
  },
  unavailable: {
    value: AppConstants.availabilityTypes[1].value,
    name: 'Unavailable',
    color: '#b3261e',
  },
  oncall: { value: AppConstants.availabilityTypes[2].value, name: 'On call', color: '#9a5b00' },
};

export type Kind = keyof typeof kinds;

/** One block of somebody's time, or a series of them. */
export interface Availability extends Series {
  id: number;
  key: string;
  staffId: number;
  kind: Kind;
  reason: string;
}

declare module '../../world/world' {
  interface World {
    availability: Availability[];
  }
}

/** By default the demo nurse is available for eight hours, in the clinic's zone. */
export function addAvailability(
  world: World,
  fields: Partial<Availability> & Pick<Availability, 'start'>,
): Availability {
  return added(world.availability, {
    id: fields.id ?? world.nextId(),
    key: newKey(),
    staffId: demoAccounts.nurse,
    kind: 'available',
    reason: '',
    timeZone: world.tenant.timeZone,
    end: addMinutes(fields.start, 480),
    exceptions: [],
    ...fields,
  });
}

export function mayManage(user: Person, staffId: number): boolean {
  return staffId === user.id || holds(user, Privileges.manageStaffAvailability);
}

/** The block that a call names. Who may not manage it can't tell it from one that does not exist. */
export function requireAvailability(world: World, key: unknown, user: Person): Availability {
  const block = world.availability.find((one) => one.key === key);
  if (block && mayManage(user, block.staffId)) return block;
  throw new Refusal(404, 'This availability was not found.');
}
