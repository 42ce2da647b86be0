import { shownTime } from '../../../core/helpers/day-and-time';
import type { OfferedZone } from '../../../core/server-config/time-zones';
import type { StaffingQuestion } from '../../availability/staffing-view';
import { spanOn } from '../../timing/span';
import { type VisitForm, staffIdsOf } from './visit-form';
import { wireSpan } from './visit-info';

/** What the availability view is asked: who is free when this visit first needs somebody. */
export function staffingQuestion(form: VisitForm, zones: readonly OfferedZone[]): StaffingQuestion {
  const [firstDate] = form.showMultipleDatesSelection ? form.multipleDates : [];
  const span = form.revised ?? (firstDate ? spanOn(firstDate, form) : form);
  const { startAt, endAt } = wireSpan(span);
  const clinicianId = staffIdsOf(form).join(', ');
  const zoneNames = zones.filter(({ city }) => city === form.timeZone).map(({ name }) => name);
  return {
    availabilityConfig: {
      startTime: shownTime(span.startTime),
      endTime: shownTime(span.endTime),
      startIntervalTime: startAt,
      endIntervalTime: endAt,
      siteId: form.siteName,
      statusFilter: '',
      // The assignee is marked in the list; asking for them alone would hide who could take over.
      selectedUserId: '',
      tenantTimeZoneName: form.timeZone,
      timezoneDisplayName: zoneNames.join(','),
    },
    clinicianId,
    patientID: form.patientID,
    patientSiteId: form.siteName,
  };
}
