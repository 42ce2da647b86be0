/*
 * Fills the world with weekly working hours and on-call times of several staff members, from four
 * weeks ago to 120 days ahead, and one training day in ten days. All dates are counted from today
 * in the tenant's zone.
 */
import { demoAccounts } from '../../world/people';
import type { World } from '../../world/world';
import { addMinutes, dateOf, fromToday } from '../visits/series';
import { addAvailability, type Availability } from './blocks';

const workdays = ['MO', 'TU', 'WE', 'TH', 'FR'];

/** It lies around today, and somebody can be found on every day of the week. */
export function seedDemoAvailability(world: World): void {
  const at = (days: number, time?: string) => fromToday(world.tenant.timeZone, days, time);
  // The length is in minutes, so a block may end on the next day: 18:00 plus 840 is 08:00.
  const weekly = (days: string[], from: string, minutes: number) => ({
    start: at(-28, from),
    end: addMinutes(at(-28, from), minutes),
    repeat: { type: 'weekly' as const, interval: 1, days, until: dateOf(at(120, from)) },
  });
  const blocks: (Partial<Availability> & Pick<Availability, 'start'>)[] = [
    weekly(workdays, '08:00', 540),
    { kind: 'unavailable', reason: 'Training day', start: at(10, '08:00'), end: at(10, '17:00') },
    { staffId: demoAccounts.scheduler, ...weekly(workdays, '09:00', 480) },
    { staffId: 38, ...weekly(['SU', 'WE', 'TH', 'FR', 'SA'], '07:00', 720) },
    { staffId: 39, kind: 'oncall', ...weekly(['FR', 'SA'], '18:00', 840) },
    { staffId: 40, timeZone: 'America/Chicago', ...weekly(workdays, '08:00', 480) },
  ];
  // Ids follow the place in the list, 851 to 856, so a new block belongs at its end.
  blocks.forEach((fields, place) => addAvailability(world, { id: 851 + place, ...fields }));
}
