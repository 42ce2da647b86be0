/*
 * Supplies the fixed clock, settings and visits that the specs start from. `opened` lays the given
 * fields over a complete default record, sends it through recordToForm and returns a context
 * around the result. The clock is a constant, so what has begun or ended doesn't depend on when
 * the tests run.
 */
import type { VisitRecord } from '../../../schedule-center';
import { recordToForm } from './record-to-form';
import type { StoredVisit, VisitContext, VisitSettings } from './visit-form';

export const allSettings: VisitSettings = {
  enableTherapyFields: true,
  enableTotalMileageField: true,
  enableDriveTimeField: true,
  requireTotalMileageField: true,
  requireDriveTimeField: false,
};

/** Wednesday, 10 March 2027, 11:10 in Chicago. */
export const now = Date.parse('2027-03-10T17:10:00Z');

/**
 * A context without `stored` is what the rules take for a new visit. Its `now` lies ten minutes
 * into an 11:00 occurrence on 10 March, so a `weekly` series has begun and is not over.
 */
export const ofNewVisit: VisitContext = { settings: allSettings, now };

/** Wednesdays from 3 to 31 March. */
export const weekly: Partial<VisitRecord> = {
  repeatType: 'weekly',
  repeatInterval: 1,
  repeatDays: 'WE',
  untilDate: '2027-03-31',
};

/** By default Ann has confirmed a visit on 3 March, 11:00 to 12:30 in Chicago. */
export function opened(
  fields: Partial<VisitRecord> = {},
  editType = 1,
  [startDate, endDate] = ['2027-03-17T11:00:00', '2027-03-17T12:30:00'],
): VisitContext & { stored: StoredVisit } {
  // Later spreads win, so `fields` must stay last to override a default.
  const record = {
    ...{ id: '801', visitKey: 'key', siteId: '7', visitStatusId: '1', patientId: '61' },
    patientArray: [{ userid: '61', displayname: 'Maria', shippingAddress: '18 Alder Lane' }],
    ...{ eventVisitTitle: 'Infusion', visitAddress: 'At her sister', visitType: '1' },
    ...{ therapyType: '651', dosageAppointment: '662', countryCode: '44' },
    ...{ startAt: '2027-03-03', startTime: '11:00', endAt: '2027-03-03', endTime: '12:30' },
    ...{ locationTimeZone: 'America/Chicago', repeatType: 'none' },
    ...{ staffId: '34', assignedToUserId: '[{"userid":"34","displayname":"Ann"}]' },
    ...{ staffVisitStatusId: '2', patientVisitStatusId: '1' },
    ...fields,
  } as VisitRecord;
  const tapped = { startDate, endDate };
  const form = recordToForm(record, tapped, editType);
  return { ...ofNewVisit, stored: { record, form, editType, opened: tapped } };
}
