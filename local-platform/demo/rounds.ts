/*
 * Gives the demo's staff their visits, placed by days counted from today in the tenant's zone, and
 * one of them a weekly availability. Rows of the table become confirmed visits through `addVisit`,
 * which fills in what they leave out, such as the time zone.
 */
import { PatientStatus, StaffStatus } from '../../src/app/core/constants/visit-schedule-constants';
import { addAvailability } from '../areas/availability/blocks';
import { nursingCare } from '../areas/visits/catalogue';
import { dateOf, fromToday } from '../areas/visits/series';
import { addVisit } from '../areas/visits/visits';
import type { World } from '../world/world';
import {
  ann,
  clara,
  hannah,
  henry,
  james,
  kenji,
  lily,
  maria,
  max,
  nadia,
  nora,
  patrick,
  tom,
} from './cast';

/** Its first day counts from today. Those with `weeks` come again every week. */
type Call = [
  title: string,
  day: number,
  time: string,
  staffId: number,
  patientId: number,
  street: string,
  weeks?: number,
];

/**
 * Weekly rows start in the past, so that they have history as well as a future. From day -7 with 5
 * weeks, `until` is day 28, and since that day counts, there are six occurrences.
 */
const calls: Call[] = [
  ['Lab draw', 0, '08:00', ann, henry, '7 Birch Court'],
  ['Dressing change and labs', -7, '10:00', ann, maria, '18 Alder Lane', 5],
  ['Port flush', -7, '13:00', ann, lily, '12 Mulberry Lane', 5],
  ['Port flush', -7, '13:40', ann, max, '12 Mulberry Lane', 5],
  ['Line check', 0, '15:30', ann, kenji, '91 Canal Street'],
  ['Dressing change', 1, '11:00', ann, james, '230 Linden Avenue'],
  ['Port flush', 3, '09:30', ann, nora, '5 Meadow Way'],
  ['Benefits review', 0, '14:00', tom, clara, '44 Union Street'],
  ['Intake interview', 1, '10:00', tom, hannah, '12 Prospect Place'],
  ['Evening dose', -5, '18:00', nadia, patrick, '306 Ferry Road', 6],
];

/** Today's and tomorrow's visits, so that no calendar is empty at either end of a month. */
export function addRounds(world: World): void {
  const at = (days: number, time?: string) => fromToday(world.tenant.timeZone, days, time);
  const weekly = (until: number) => ({
    type: 'weekly' as const,
    interval: 1,
    until: dateOf(at(until)),
  });
  for (const [title, day, time, staffId, patientId, street, weeks] of calls) {
    addVisit(world, {
      ...nursingCare,
      title,
      patientId,
      start: at(day, time),
      staffIds: [staffId],
      address: `${street}, Larkfield, NY`,
      staffStatus: StaffStatus.confirmed,
      patientStatus: PatientStatus.confirmed,
      ...(weeks && { repeat: weekly(day + weeks * 7) }),
      ...(staffId === nadia && { isSubcontracted: true, organization: world.partners[0].name }),
    });
  }
  // Day -33 is four weeks before day -5, so this falls on the weekday of the evening doses, and
  // 15:00 to 22:00 covers their start at 18:00.
  addAvailability(world, {
    staffId: nadia,
    start: at(-33, '15:00'),
    end: at(-33, '22:00'),
    repeat: weekly(120),
  });
}
