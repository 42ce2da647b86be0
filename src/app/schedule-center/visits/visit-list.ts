import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Subscription } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { storageKeys } from '../../core/constants/storage-keys';
import { ColorCoding } from '../../core/constants/visit-schedule-constants';
import { nextPaint } from '../../core/helpers/after-paint';
import { isSameRecord } from '../../core/helpers/objects';
import { toShow } from '../../core/http/awaited';
import { unseen } from '../../core/interceptors/overlay-interceptor';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { OfferedZone, TimeZones } from '../../core/server-config/time-zones';
import { PersistentService } from '../../core/storage/persistent-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import type { DatesSet } from '../calendar/calendar.records';
import {
  VisitFilterRecord,
  filterQuery,
  isApplied,
  readFilter,
  storeKey,
} from '../filter/visit-filter';
import { nowIn, siteZone } from '../rules/visit-time';
import { VisitScheduleService } from '../visit-schedule-service';
import type { VisitAnswer, VisitListItem } from '../visit.records';
import { boundsOf, toCalendarEvents, zoneLikeDevice } from './visit-entries';

/** What the calendar page asks the server for, and the entries that it got. */
@Injectable()
export class VisitList {
  private readonly common = inject(CommonService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly failures = inject(Failures);
  private readonly offeredZones = inject(TimeZones);
  private readonly persistent = inject(PersistentService);
  private readonly settings = inject(TenantSettings);
  private readonly visitScheduleService = inject(VisitScheduleService);
  private readonly user = inject(SharedService).userData();

  private readonly preferredZone =
    this.persistent.getPersistentData<string>(storageKeys.visitsTimezone) ||
    this.user?.userVisitDefaultTimezone;
  private readonly zone = signal(this.preferredZone || siteZone(this.user));
  private readonly zones = signal<readonly OfferedZone[] | undefined>(undefined);
  private readonly type = signal<string>(AppConstants.myVisit);
  private readonly category = signal(
    this.settings.getConfigValue(ConfigKeys.visitColorCodingCategory) || ColorCoding.status,
  );
  private readonly rows = signal<readonly VisitListItem[] | undefined>(undefined);
  private readonly failed = signal(false);

  readonly visitsTimezone = this.zone.asReadonly();
  /** The site's today may be the device's tomorrow, and which zone is shown may be known only later. */
  readonly firstDay = this.preferredZone ? undefined : new Date(nowIn(undefined));
  /** Unset until the server has named some; empty when it could not be asked. */
  readonly timeZones = this.zones.asReadonly();
  readonly calendarType = this.type.asReadonly();
  readonly colorCodingCategory = this.category.asReadonly();
  /** The entries are then those of an earlier request, or none. */
  readonly hasFailed = this.failed.asReadonly();
  readonly items = computed(() => {
    const rows = this.rows();
    return rows && toCalendarEvents(rows, this.zone());
  });

  private readonly filterInForce = signal(readFilter(null));
  readonly filter = this.filterInForce.asReadonly();
  readonly isFiltered = computed(() => isApplied(this.filter()));
  /** Through the filter's modal, in this page's life. A restored filter does not count. */
  private isFilterApplied = false;
  private days?: DatesSet['param'];
  private request?: Subscription;
  private asked?: ReturnType<typeof boundsOf>;
  /** There was news while an answer was awaited, which may be older. */
  private isBehind = false;

  constructor() {
    // Known already, the zones decide the first days that are asked for.
    this.takeZones(this.offeredZones.timeZones());
    this.restoreFilter();
  }

  /** The calendar tells its days while it draws them, and each request costs a slow phone 10 ms. */
  async showDays(days: DatesSet['param']): Promise<void> {
    this.days = days;
    await nextPaint();
    if (this.destroyRef.destroyed || this.days !== days) return;
    this.fetch();
    if (!this.zones()) this.fetchZones();
  }

  showType(calendarType: string): void {
    this.type.set(calendarType);
    this.restoreFilter();
    this.tellOfFilter();
    this.fetch();
  }

  showZone(zone: string): void {
    this.persistent.setPersistentData(storageKeys.visitsTimezone, zone);
    this.zone.set(zone);
    this.fetch();
  }

  showColors(category: string): void {
    this.category.set(category);
    this.fetch();
  }

  /** Takes what the filter's modal closed with. */
  applyFilter(filter: VisitFilterRecord | undefined): void {
    this.isFilterApplied = !!filter;
    if (!filter) return;
    this.filterInForce.set(filter);
    this.common.notifySearchFilterApplied(false);
    this.fetch();
  }

  /** Whoever comes to a calendar that was narrowed earlier may wonder where visits are. */
  tellOfFilter(): void {
    this.common.notifySearchFilterApplied(this.isFiltered());
  }

  /** An answer that is still awaited no longer counts. */
  fetch(): void {
    if (!this.days) return;
    this.isBehind = false;
    this.request?.unsubscribe();
    this.asked = boundsOf(this.days, this.zone());
    this.follow(
      this.visitsOf(this.asked).subscribe({
        next: (answer) => this.takeAnswer(answer),
        error: (error: unknown) => {
          this.failed.set(true);
          this.failures.tell(error);
        },
      }),
    );
  }

  /** Others have changed visits. The user is busy with something else, and isn't disturbed. */
  refresh(): void {
    if (!this.asked || this.destroyRef.destroyed) return;
    this.isBehind = !this.request?.closed;
    if (this.isBehind) return;
    this.follow(
      this.visitsOf(this.asked, unseen).subscribe({
        next: ({ data }) => {
          if (!Array.isArray(data)) return;
          this.failed.set(false);
          // Drawing the entries anew takes the focus from somebody who works by keyboard.
          if (!isSameRecord(this.rows() ?? [], data)) this.rows.set(data);
        },
        error: () => undefined,
      }),
    );
  }

  private follow(request: Subscription): void {
    this.request = request;
    request.add(() => this.isBehind && this.refresh());
  }

  private visitsOf(bounds: ReturnType<typeof boundsOf>, context = toShow) {
    const query = {
      calendarType: this.type(),
      ...bounds,
      colorCodingCategory: this.category(),
      ...filterQuery(this.filter()),
    };
    return this.visitScheduleService
      .getVisits(query, undefined, context)
      .pipe(takeUntilDestroyed(this.destroyRef));
  }

  private fetchZones(): void {
    this.offeredZones
      .getAllTimeZones()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({ next: (zones) => this.takeZones(zones), error: () => this.zones.set([]) });
  }

  private takeAnswer({ data, success }: VisitAnswer<VisitListItem[]>): void {
    // A refusal must not read as a month without visits.
    const isRefused = !!data?.error || (success === false && !Array.isArray(data));
    this.failed.set(isRefused);
    if (isRefused) return this.failures.show(data?.error?.message);
    const rows = Array.isArray(data) ? data : [];
    this.rows.set(rows);
    if (this.isFilterApplied && rows.length === 0) {
      this.common.showMessage('MESSAGES.FILTER_DATA_MESSAGE', { isFailure: false });
    }
  }

  private takeZones(zones: readonly OfferedZone[]): void {
    if (zones.length === 0) return;
    this.zones.set(zones);
    if (this.preferredZone) return;
    this.zone.update((zone) => zoneLikeDevice(zones) ?? zone);
    // The days of another zone begin and end at other moments.
    if (!this.days || !this.asked) return;
    if (boundsOf(this.days, this.zone()).startDate !== this.asked.startDate) this.fetch();
  }

  private restoreFilter(): void {
    const stored = this.persistent.getPersistentData<VisitFilterRecord>(storeKey(this.type()));
    this.filterInForce.set(readFilter(stored, this.settings.getSites()));
  }
}
