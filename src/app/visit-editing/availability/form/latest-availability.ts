import { Injectable, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AppConstants } from '../../../core/constants/app-constants';
import { toIsoDateTime } from '../../../core/helpers/dates';
import { isSameId } from '../../../core/helpers/ids';
import { isNotFound } from '../../../core/http/request-failure';
import { Attempts } from '../../../core/ui/attempts';
import { Failures } from '../../../core/ui/failures';
import { VisitScheduleConstants, VisitScheduleService, wallOf } from '../../../schedule-center';
import { startWall } from '../../timing/span';
import type { AvailabilityRecord, AvailabilityRow } from '../availability.records';
import { type AvailabilityForm, type Edited, isForOtherStaff, renewed } from './availability-form';

/** Asks the server what an availability is like now, before it is changed. */
@Injectable()
export class LatestAvailability {
  private readonly attempts = inject(Attempts);
  private readonly failures = inject(Failures);
  private readonly service = inject(VisitScheduleService);

  /** Nothing if it can't be changed any more, or can't be asked for. The user has been told. */
  async fetch(edited: Edited, loaded: AvailabilityForm): Promise<AvailabilityRecord | undefined> {
    const record = await this.fetchRecord(edited.key);
    if (!record) return undefined;
    if (record === 'gone' || !isSameId(record.staffId, loaded.staffId)) {
      this.failures.show('MESSAGES.AVAILABILITY_IS_GONE');
      return undefined;
    }
    const now = renewed(edited, record);
    const isDayOfSeries = edited.repeats || now.repeats;
    return !isDayOfSeries || (await this.hasOccurrence(now, record, loaded)) ? record : undefined;
  }

  private async fetchRecord(key: string): Promise<AvailabilityRecord | 'gone' | undefined> {
    const attempt = this.attempts.current();
    try {
      const request = this.service.getAvailabilityData<AvailabilityRecord>(key, true);
      const { data } = await firstValueFrom(request);
      return data?.startAt ? data : 'gone';
    } catch (error) {
      if (isNotFound(error)) return 'gone';
      // Of a lost connection the user has heard.
      if (navigator.onLine) this.failures.show('ERROR_MESSAGES.AVAILABILITY_NOT_CHECKED', attempt);
      return undefined;
    }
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
