import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { toIsoDateTime } from '../../../core/helpers/dates';
import { isSameId } from '../../../core/helpers/ids';
import { Failures } from '../../../core/ui/failures';
import {
  VisitScheduleConstants,
  VisitScheduleService,
  injectLatestRecord,
  wallOf,
} from '../../../schedule-center';
import { startWall } from '../../timing/span';
import type { AvailabilityRecord, AvailabilityRow } from '../availability.records';
import {
  type AvailabilityForm,
  type Edited,
  filledForm,
  isForOtherStaff,
  renewed,
} from './availability-form';

/** Asks the server what an availability is like now, before it is changed. */
@Injectable()
export class LatestAvailability {
  private readonly failures = inject(Failures);
  private readonly readLatest = injectLatestRecord('ERROR_MESSAGES.AVAILABILITY_NOT_CHECKED');
  private readonly service = inject(VisitScheduleService);

  /** Nothing if it can't be changed any more, or can't be asked for. The user has been told. */
  async fetch(
    before: Edited,
    loaded: AvailabilityForm,
  ): Promise<{ form: AvailabilityForm; edited: Edited } | undefined> {
    const request = this.service.getAvailabilityData<AvailabilityRecord>(before.key, true);
    const record = await this.readLatest(request);
    if (!record) return undefined;
    if (record === 'gone' || !isSameId(record.staffId, loaded.staffId)) {
      this.failures.show('MESSAGES.AVAILABILITY_IS_GONE');
      return undefined;
    }
    const edited = renewed(before, record);
    const isDayOfSeries = before.repeats || edited.repeats;
    if (isDayOfSeries && !(await this.hasOccurrence(edited, record, loaded))) return undefined;
    return { form: filledForm(loaded, record, edited), edited };
  }

  /** The record of a series doesn't tell which of its days were changed or deleted by themselves. */
  private async hasOccurrence(
    { key, occurrence }: Edited,
    { locationTimeZone, staffId }: AvailabilityRecord,
    loaded: AvailabilityForm,
  ): Promise<boolean> {
    const { myAvailability, otherStaffAvailability } = VisitScheduleConstants;
    const answer = await this.failures.answerOf(
      this.service.getAvailabilityData<AvailabilityRow[]>({
        calendarType: isForOtherStaff(loaded) ? otherStaffAvailability : myAvailability,
        selectedUserId: staffId,
        tenantTimeZoneName: locationTimeZone,
        startIntervalTime: toIsoDateTime(occurrence.startDate, AppConstants.startOfDay),
        endIntervalTime: toIsoDateTime(occurrence.startDate, AppConstants.endOfDay),
      }),
    );
    if (!answer) return false;
    const isThere = ({ availabilityKey, start }: AvailabilityRow) =>
      availabilityKey === key && wallOf(start) === startWall(occurrence);
    // Without a list nothing speaks against the day.
    if (!Array.isArray(answer.data) || answer.data.some(isThere)) return true;
    this.failures.show('MESSAGES.AVAILABILITY_DAY_HAS_CHANGED');
    return false;
  }
}
