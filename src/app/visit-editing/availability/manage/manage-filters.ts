/*
 * Keeps the filters of the availability calendar in signals and turns them into request
 * parameters. restore() sets the mode and reads what was stored for it; a chooser then merges the
 * user's choice into the current record and stores the whole record again. The mode decides both
 * the storage key and the calendar type, so it has to be right before anything is read or stored.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { storageKeys } from '../../../core/constants/storage-keys';
import type { Id } from '../../../core/helpers/ids';
import { parseJson } from '../../../core/helpers/json';
import { splitList } from '../../../core/helpers/lists';
import { PersistentService } from '../../../core/storage/persistent-service';
import { Pickers, VisitScheduleConstants } from '../../../schedule-center';
import { AvailabilityChoosers } from '../availability-choosers';

/**
 * Each filter is held twice, as ids for the request and as names to show. The choosers write both
 * in one change, so that they stay in step.
 */
export interface AvailabilityFilterRecord {
  /** What the three fields show. */
  site: string;
  availability: string;
  clinician: string;
  siteId: Id[];
  /** Joined by ",". */
  availabilityId: string;
  selectedUserId: Id;
}

const noFilter: AvailabilityFilterRecord = {
  site: '',
  availability: '',
  clinician: '',
  siteId: [],
  availabilityId: '',
  selectedUserId: '',
};

/**
 * Whose availability the page shows, and the filters that each of the two modes remembers. The
 * choosers answer whether the user chose.
 */
@Injectable()
export class ManageFilters {
  private readonly choosers = inject(AvailabilityChoosers);
  private readonly persistent = inject(PersistentService);
  private readonly pickers = inject(Pickers);

  private readonly mode = signal<string>(AppConstants.myAvailability);
  private readonly current = signal(noFilter);

  readonly selectedUser = this.mode.asReadonly();
  readonly record = this.current.asReadonly();
  readonly showClinician = computed(() => this.mode() === AppConstants.otherStaff);

  /**
   * A clinician counts only in the mode for other staff: with nothing else chosen, the same record
   * is applied there and not applied in the user's own mode.
   */
  readonly isApplied = computed(() => {
    const { siteId, availabilityId, selectedUserId } = this.record();
    return !!(siteId.length || availabilityId || (this.showClinician() && selectedUserId));
  });

  readonly filterParams = computed(() => {
    const { siteId, availabilityId, selectedUserId } = this.record();
    const { myAvailability, otherStaffAvailability } = VisitScheduleConstants;
    const calendarType = this.showClinician() ? otherStaffAvailability : myAvailability;
    return { siteId, statusFilter: availabilityId, selectedUserId, calendarType };
  });

  restore(mode: string): void {
    // Has to come first, because storeKey() depends on the mode.
    this.mode.set(mode);
    const stored = this.persistent.getPersistentData<string | object>(this.storeKey());
    const record = typeof stored === 'string' ? parseJson<object | null>(stored) : stored;
    // Laid over noFilter, so a field that the stored record lacks still gets a value. If nothing
    // usable was stored, the spread adds nothing.
    this.current.set({ ...noFilter, ...(typeof record === 'object' && record) });
  }

  async selectSite(): Promise<boolean> {
    const siteId = await this.choosers.site(this.record().siteId);
    // An empty list is truthy, so choosing no site clears the filter, while undefined leaves it
    // alone.
    return this.updatePersistentData(
      siteId && { siteId, site: this.choosers.siteNames(siteId).join(' , ') },
    );
  }

  async selectAvailability(): Promise<boolean> {
    // The ids are stored as one string and split again for the chooser: 3 and 5 become "3,5" and
    // then two entries.
    const ids = await this.choosers.kind(splitList(this.record().availabilityId));
    return this.updatePersistentData(
      ids && {
        availabilityId: ids.join(','),
        availability: this.choosers.kindNames(ids).join(','),
      },
    );
  }

  async selectClinician(): Promise<boolean> {
    const { siteId, selectedUserId } = this.record();
    const choice = await this.pickers.staffOrPartner({
      isOtherStaffList: true,
      clinicianIds: splitList(selectedUserId),
      siteId,
    });
    // Only the first clinician is kept, and an empty choice clears the filter.
    return this.updatePersistentData(
      choice && {
        clinician: choice.clinicianNames[0] ?? '',
        selectedUserId: choice.clinicianIds[0] ?? '',
      },
    );
  }

  /**
   * False tells the caller that nothing was chosen, so no reload is needed.
   */
  private updatePersistentData(change: Partial<AvailabilityFilterRecord> | undefined): boolean {
    if (!change) return false;
    this.current.update((record) => ({ ...record, ...change }));
    // A signal changes at once, so record() already includes the new choice here.
    this.persistent.setPersistentData(this.storeKey(), JSON.stringify(this.record()));
    return true;
  }

  private storeKey(): string {
    return this.showClinician()
      ? storageKeys.otherStaffAvailabilityFilterKeys
      : storageKeys.myAvailabilityFilterKeys;
  }
}
