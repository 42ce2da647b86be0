import { Component, DestroyRef, OnInit, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import type { Subscription } from 'rxjs';
import { AppConstants } from '../../../core/constants/app-constants';
import { ConfigKeys } from '../../../core/constants/config-keys';
import { formatWallTime } from '../../../core/helpers/date-patterns';
import type { Id } from '../../../core/helpers/ids';
import { splitList } from '../../../core/helpers/lists';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { SharedService } from '../../../core/state/shared-service';
import { CommonService } from '../../../core/ui/common-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import {
  type CalendarAction,
  Pickers,
  VisitCalendarComponent,
  VisitScheduleService,
  injectClose,
  siteZone,
  wallOf,
} from '../../../schedule-center';
import { HeaderPlainComponent } from '../../../shared-ui/header/header-plain-component';
import { LoadFailureComponent } from '../../../shared-ui/load-failure/load-failure-component';
import { ListStateComponent } from '../../../shared-ui/paged-list/list-state-component';
import { SegmentBarComponent, segment } from '../../../shared-ui/segment-bar/segment-bar-component';
import { injectAvailabilityList } from '../availability-list';
import type { AvailabilityEvent } from '../availability.records';
import { injectDetailsPopover } from '../event-details-component';
import { bookingsIn, visitsQuery } from './bookings';
import {
  type AvailabilityConfig,
  type StaffingFilter,
  firstFilter,
  staffingQuery,
} from './staffing-rules';
import { ViewAvailabilityFilterComponent } from './view-availability-filter-component';

export interface StaffChoice {
  staffData: AvailabilityEvent;
  staffId: Id;
}

const views = AppConstants.viewAvailabilitySegmentData;

const shownTimes = (...ends: string[]) =>
  ends
    .map((text) => formatWallTime(wallOf(text), AppConstants.dateFormat.mmddhmaComma))
    .join(' – ');

/** Who is available around a visit, as a list to pick from or on a calendar. */
@Component({
  selector: 'app-view-availability-calendar',
  imports: [
    HeaderPlainComponent,
    IonContent,
    ListStateComponent,
    LoadFailureComponent,
    SegmentBarComponent,
    TranslatePipe,
    VisitCalendarComponent,
  ],
  templateUrl: './view-availability-calendar-component.html',
  styleUrls: ['../calendar-page.scss', './view-availability-calendar-component.scss'],
})
export class ViewAvailabilityCalendarComponent implements OnInit {
  readonly availabilityConfig = input.required<AvailabilityConfig>();
  /** Joined by ", ". */
  readonly clinicianId = input('');
  readonly patientID = input<Id | null>();
  readonly patientSiteId = input<Id | null>();
  /** Of a stored visit, which doesn't count as another one of its staff. */
  readonly visitKey = input<string>();

  private readonly common = inject(CommonService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly pickers = inject(Pickers);
  private readonly service = inject(VisitScheduleService);
  private readonly user = inject(SharedService).userData;
  private readonly showDetails = injectDetailsPopover({ readOnly: true });

  private filter?: StaffingFilter;
  private bookingsRequest?: Subscription;
  private readonly bookings = signal<ReadonlyMap<string, string>>(new Map());

  protected readonly close = injectClose<StaffChoice>();
  protected readonly list = injectAvailabilityList();
  protected readonly segments = [
    segment(views.list, 'LABELS.LIST_VIEW'),
    segment(views.calendar, 'LABELS.CALENDAR_VIEW'),
  ];
  protected readonly selectedView = signal<string>(views.list);
  protected readonly listView = computed(() => this.selectedView() === views.list);
  protected readonly zone = computed(
    () => this.availabilityConfig().tenantTimeZoneName || siteZone(this.user()),
  );
  protected readonly timeZoneName = computed(
    () =>
      this.availabilityConfig().timezoneDisplayName ||
      this.user()?.siteConfigs?.[ConfigKeys.timezoneNameValue] ||
      this.zone(),
  );
  protected readonly cards = computed(() => {
    const assigned = splitList(this.clinicianId());
    const bookings = this.bookings();
    return this.list.rows().map((row) => ({
      row,
      times: shownTimes(row.start, row.end),
      visit: bookings.get(String(row.userId)),
      isAssigned: assigned.includes(String(row.userId)),
    }));
  });

  /** The interval of the newest question. */
  protected readonly askedTimes = signal('');

  ngOnInit(): void {
    this.checkViewAvailability();
  }

  protected segmentChanged(view: string): void {
    this.selectedView.set(view);
    this.checkViewAvailability();
  }

  protected readonly selectFilter = oneAtATime(async () => {
    const paramValues = this.filter ?? firstFilter(this.availabilityConfig(), this.zone());
    const filter = await this.pickers.open<StaffingFilter>(
      ViewAvailabilityFilterComponent,
      { paramValues, listView: this.listView() },
      'TITLES.FILTER',
    );
    if (!filter) return;
    this.filter = filter;
    this.checkViewAvailability();
  });

  protected selectStaffList(row: AvailabilityEvent): void {
    const sites = splitList(row.siteId);
    if (!this.patientID()) this.warn('VALIDATION_MESSAGES.SELECT_PATIENT_FOR_VISIT');
    else if (sites.includes(String(this.patientSiteId()))) {
      this.close({ staffData: row, staffId: row.userId });
    } else if (sites.length) this.warn('VALIDATION_MESSAGES.NO_SITE_ACCESS_VISIT_ASSIGN_STAFF');
  }

  protected readonly calendarEventClick = oneAtATime(
    async (action: CalendarAction<AvailabilityEvent>) => {
      if (action.operation === AppConstants.eventClick) await this.showDetails(action.event);
    },
  );

  private checkViewAvailability(): void {
    const query = staffingQuery(this.availabilityConfig(), this.filter, this.listView());
    void this.list.refresh({ ...query, tenantTimeZoneName: this.zone() });
    this.askedTimes.set(shownTimes(query.startIntervalTime, query.endIntervalTime));
    if (this.listView()) this.loadBookings(query);
  }

  /** Who is available may have been booked meanwhile. Without an answer the save still finds it. */
  private loadBookings(interval: AvailabilityConfig): void {
    const zone = this.zone();
    this.bookings.set(new Map());
    this.bookingsRequest?.unsubscribe();
    this.bookingsRequest = this.service
      .getVisits(visitsQuery(interval, zone), undefined, false)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: ({ data }) => {
          const visits = Array.isArray(data) ? data : [];
          const others = visits.filter(({ visitKey }) => visitKey !== this.visitKey());
          this.bookings.set(bookingsIn(interval, zone, others));
        },
        error: () => undefined,
      });
  }

  private warn(message: string): void {
    this.common.showToast({ message, color: 'warning' });
  }
}
