import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { toIsoDateTime } from '../../../core/helpers/dates';
import { isSameId } from '../../../core/helpers/ids';
import { changedFields } from '../../../core/helpers/merge-record';
import { Failures } from '../../../core/ui/failures';
import {
  VisitScheduleConstants,
  VisitScheduleService,
  injectLatestRecord,
  wallOf,
} from '../../../schedule-center';
import { startWall } from '../../timing/span';
import type { AvailabilityRecord, AvailabilityRow } from '../availability.records';
import { availabilityFields } from './availability-changes';
import {
  type AvailabilityForm,
  type Edited,
  editedOn,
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
    const day = { ...loaded, ...occurrence, staffId: String(staffId), timezone: locationTimeZone };
    const answer = await this.listDay(day);
    if (!answer) return false;
    const isThere = ({ availabilityKey, start }: AvailabilityRow) =>
      availabilityKey === key && wallOf(start) === startWall(occurrence);
    // Without a list nothing speaks against the day.
    if (!Array.isArray(answer.data) || answer.data.some(isThere)) return true;
    this.failures.show('MESSAGES.AVAILABILITY_DAY_HAS_CHANGED');
    return false;
  }

  /**
   * What the server has of a form whose answer was lost, to be changed as a whole. 'gone' if it has
   * nothing of it, and nothing if it can't be asked; the user has been told of that.
   */
  async find(sent: AvailabilityForm): Promise<Edited | 'gone' | undefined> {
    const answer = await this.listDay(sent);
    if (!answer) return undefined;
    for (const { availabilityKey: key, start } of answer.data ?? []) {
      if (wallOf(start) !== startWall(sent)) continue;
      const record = await this.readLatest(
        this.service.getAvailabilityData<AvailabilityRecord>(key, true),
      );
      if (!record) return undefined;
      if (record === 'gone') continue;
      const edited = editedOn(sent.startDate, record, key);
      const form = filledForm(sent, record, edited);
      if (!changedFields(sent, form, availabilityFields).length)
        return { ...edited, repeats: false };
    }
    return 'gone';
  }

  private listDay({ startDate, staffId, timezone, type }: AvailabilityForm) {
    const { myAvailability, otherStaffAvailability } = VisitScheduleConstants;
    return this.failures.answerOf(
      this.service.getAvailabilityData<AvailabilityRow[]>({
        calendarType: isForOtherStaff({ type }) ? otherStaffAvailability : myAvailability,
        selectedUserId: staffId,
        tenantTimeZoneName: timezone,
        startIntervalTime: toIsoDateTime(startDate, AppConstants.startOfDay),
        endIntervalTime: toIsoDateTime(startDate, AppConstants.endOfDay),
      }),
    );
  }
}
