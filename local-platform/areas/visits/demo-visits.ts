/*
 * Fills the world with visits of many kinds: single and repeating, overnight, in a chair,
 * subcontracted, draft, completed, reviewed, canceled and declined. Dates are counted in days from
 * today in the tenant's time zone. Each entry gives only what sets it apart, and the loop at the
 * end adds an id, an address and a therapy where it has none before `addVisit` stores it. The
 * tenant, the partners and the file store must be there beforehand.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import {
  PatientStatus,
  StaffStatus,
  VisitType,
} from '../../../src/app/core/constants/visit-schedule-constants';
import { pdfFile } from '../../world/pdf';
import { demoAccounts } from '../../world/people';
import type { World } from '../../world/world';
import { nursingCare } from './catalogue';
import { dateOf, fromToday } from './series';
import { addVisit, type Visit } from './visits';

const alderLane = '18 Alder Lane, Larkfield, NY';
const confirmed = { staffStatus: StaffStatus.confirmed, patientStatus: PatientStatus.confirmed };
const completed = { staffStatus: StaffStatus.completed, patientStatus: PatientStatus.completed };

/** They lie around today, so that the calendar is never empty. */
export function seedDemoVisits(world: World): void {
  // Negative days lie in the past: `at(-12, '14:00')` is two in the afternoon twelve days ago.
  const at = (days: number, time?: string) => fromToday(world.tenant.timeZone, days, time);
  // The end of a series is a date without a time.
  const until = (days: number) => dateOf(at(days));
  // Stores a new PDF in the scheduler's name on each call and returns the name under which the
  // visit refers to it.
  const file = (title: string) =>
    world.files.put({ ...pdfFile(title), ownerId: demoAccounts.scheduler }).name;
  // A finished visit has to lie in the past and needs a time out after its time in, here 10:05 and
  // 11:10. Callers pass negative days for that reason.
  const done = (days: number): Partial<Visit> => ({
    ...completed,
    start: at(days, '10:00'),
    timeIn: { at: at(days, '10:05'), latLong: '40.7128,-74.006', address: alderLane },
    timeOut: { at: at(days, '11:10'), latLong: '40.7128,-74.006', address: alderLane },
    mileage: '14',
    driveTime: '00:35:00',
  });
  // Patient and address go together; an entry that gave only the patient would get the default
  // address in Alder Lane.
  const ofGeorge = { patientId: 62, address: '402 Quarry Road, Larkfield, NY' };
  const ofInes = { patientId: 63, address: '63 Orchard Street, Larkfield, NY' };

  // The order matters, as the ids follow from it: 801 is the antibiotic infusion and 813 the
  // supply check. A new entry belongs at the end, or the ids after it shift. The weekly dressing
  // change starts at day -12, so it has occurrences on both sides of today, at -5 and 2 for
  // instance.
  const visits: Partial<Visit>[] = [
    {
      title: 'Antibiotic infusion',
      start: at(1, '09:00'),
      details: 'Week three of six. Check the line and draw a trough level first.',
      therapyTypeId: 651,
      therapyId: 662,
      files: [file('Infusion order'), file('Line care sheet')],
    },
    {
      ...ofGeorge,
      title: 'Dressing change',
      start: at(-12, '14:00'),
      repeat: { type: 'weekly', interval: 1, until: until(60) },
      staffStatus: StaffStatus.confirmed,
    },
    {
      ...{ ...ofInes, ...confirmed },
      title: 'Daily antibiotic',
      start: at(2, '08:00'),
      repeat: { type: 'daily', interval: 1, until: until(8) },
      staffIds: [38],
      therapyTypeId: 651,
      therapyId: 661,
    },
    {
      title: 'IVIG infusion',
      patientId: 113,
      address: '12 Prospect Place, Larkfield, NY',
      start: at(4, '10:00'),
      end: at(4, '14:00'),
      repeat: {
        type: 'monthly',
        interval: 1,
        monthType: AppConstants.dayOfMonth,
        until: until(190),
      },
      staffIds: [demoAccounts.nurse, 38],
      therapyTypeId: 652,
      therapyId: 663,
    },
    {
      ...{ ...ofInes, ...confirmed },
      title: 'Overnight hydration',
      start: at(2, '22:00'),
      end: at(3, '02:00'),
      therapyTypeId: 653,
      therapyId: 664,
    },
    {
      title: 'Pump teaching',
      start: at(1, '13:00'),
      patientId: 111,
      address: '27 Station Road, Millbrook, IL',
      staffIds: [40],
    },
    {
      title: 'Chair infusion',
      start: at(0, '11:00'),
      patientId: 63,
      staffIds: [],
      typeId: VisitType.AIC,
      locationId: 601,
      chairId: 611,
      address: '12 Harbour Street, Larkfield, NY',
    },
    {
      title: 'Line check',
      start: at(6, '15:00'),
      staffIds: [demoAccounts.partner],
      isSubcontracted: true,
      organization: world.partners[0].name,
    },
    { ...ofGeorge, title: 'Discharge assessment', start: at(7, '11:00'), state: 'draft' },
    { ...done(-2), title: 'Pump check and teaching' },
    { ...done(-14), title: 'Start of care', state: 'reviewed' },
    {
      ...ofInes,
      title: 'Lab draw',
      start: at(-1, '08:30'),
      staffStatus: StaffStatus.canceled,
      staffReason: 'The patient is in the hospital.',
    },
    {
      ...ofGeorge,
      title: 'Supply check',
      start: at(3, '16:00'),
      staffStatus: StaffStatus.declined,
      staffReason: 'I am on leave that day.',
    },
  ];
  // The entry's own fields come last and win over the defaults. An infusion names both its therapy
  // type and its therapy, so neither is left over from nursing care.
  visits.forEach((fields, place) =>
    addVisit(world, { id: 801 + place, address: alderLane, ...nursingCare, ...fields }),
  );
}
