/*
 * Shows who is available around a visit, as a list to pick from or as a calendar. The config, the
 * user's filter and the chosen view flow into one computed question, and each change of it
 * refreshes the availability list. In the list view it also fetches the visits of those days, from
 * which the rows are marked with other bookings. Picking a row closes the view with an answer,
 * provided that there is a patient and the person has access to the patient's site.
 */
import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { Observable, catchError, map, of, startWith, switchMap } from 'rxjs';
import { AppConstants } from '../../../core/constants/app-constants';
import { ConfigKeys } from '../../../core/constants/config-keys';
import { formatWallTime } from '../../../core/helpers/date-patterns';
import type { Id } from '../../../core/helpers/ids';
import { splitList } from '../../../core/helpers/lists';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { unseen } from '../../../core/interceptors/overlay-interceptor';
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
import { type Bookings, bookingsIn, visitsQuery } from './bookings';
import {
  type AvailabilityConfig,
  type StaffingFilter,
  firstFilter,
  staffingQuery,
} from './staffing-rules';
import { ViewAvailabilityFilterComponent } from './view-availability-filter-component';

/**
 * The answer to the opener: the picked row, with its user id repeated as `staffId`.
 */
export interface StaffChoice {
  staffData: AvailabilityEvent;
  staffId: Id;
}

const views = AppConstants.viewAvailabilitySegmentData;

/**
 * One shared map, so that going from no bookings to no bookings leaves the signal's value the same
 * and recomputes no cards.
 */
const noBookings: Bookings = new Map();

/**
 * Takes wall times and shows them as they stand, without converting between zones.
 */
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
export class ViewAvailabilityCalendarComponent {
  readonly availabilityConfig = input.required<AvailabilityConfig>();
  /** Joined by ", ". */
  readonly clinicianId = input('');
  /**
   * Only checked for being there; without a patient nobody can be picked.
   */
  readonly patientID = input<Id | null>();
  /**
   * Compared with the sites of a picked row.
   */
  readonly patientSiteId = input<Id | null>();
  /** Of a stored visit, which doesn't count as another one of its staff. */
  readonly visitKey = input<string>();

  private readonly common = inject(CommonService);
  private readonly pickers = inject(Pickers);
  private readonly service = inject(VisitScheduleService);
  private readonly user = inject(SharedService).userData;
  private readonly showDetails = injectDetailsPopover({ readOnly: true });

  protected readonly close = injectClose<StaffChoice>();
  protected readonly list = injectAvailabilityList();
  protected readonly segments = [
    segment(views.list, 'LABELS.LIST_VIEW'),
    segment(views.calendar, 'LABELS.CALENDAR_VIEW'),
  ];
  protected readonly selectedView = signal<string>(views.list);
  protected readonly listView = computed(() => this.selectedView() === views.list);
  /**
   * The config's zone wins over that of the user's site. The question and the bookings both use
   * this result, so they mean the same clocks.
   */
  protected readonly zone = computed(
    () => this.availabilityConfig().tenantTimeZoneName || siteZone(this.user()),
  );
  /**
   * Falls back from the config's name to the one in the user's site settings, and at last to the
   * zone's own id.
   */
  protected readonly timeZoneName = computed(
    () =>
      this.availabilityConfig().timezoneDisplayName ||
      this.user()?.siteConfigs?.[ConfigKeys.timezoneNameValue] ||
      this.zone(),
  );
  /**
   * Undefined until the filter has answered once; until then the query takes its interval and site
   * from the config.
   */
  private readonly filter = signal<StaffingFilter | undefined>(undefined);
  /**
   * Holds `listView` too, so switching between list and calendar counts as a new question and
   * loads again.
   */
  private readonly question = computed(() => ({
    ...staffingQuery(this.availabilityConfig(), this.filter(), this.listView()),
    tenantTimeZoneName: this.zone(),
  }));
  protected readonly askedTimes = computed(() =>
    shownTimes(this.question().startIntervalTime, this.question().endIntervalTime),
  );
  /** The calendar has entries of the asked days alone, and would open on today's month. */
  protected readonly askedDay = computed(() => new Date(wallOf(this.question().startIntervalTime)));
  /**
   * `switchMap` drops the answer to a former question, so a late one can't mark rows for the wrong
   * interval. The calendar view needs no marks and fetches nothing.
   */
  private readonly bookings = toSignal(
    toObservable(this.question).pipe(
      switchMap((question) => (question.listView ? this.fetchBookings(question) : of(noBookings))),
    ),
    { initialValue: noBookings },
  );
  protected readonly cards = computed(() => {
    // Ids are matched as texts here and in the bookings: "34, 38" marks the rows of users 34 and
    // 38 as assigned.
    const assigned = splitList(this.clinicianId());
    // The rows of the last question stay until the new ones have come, and if they don't.
    const bookings = this.list.status() === 'ended' ? this.bookings() : noBookings;
    // `visit` stays undefined for a row whose user has no booking.
    return this.list.rows().map((row) => ({
      row,
      // Two may have the same name.
      facts: [row.staffRole, row.availabilityType, shownTimes(row.start, row.end)]
        .filter(Boolean)
        .join(' · '),
      visit: bookings.get(String(row.userId)),
      isAssigned: assigned.includes(String(row.userId)),
    }));
  });

  constructor() {
    // The question is the effect's only dependency. Without `untracked`, signals read inside
    // `refresh` would count as well, and the list's own changes could start it again.
    effect(() => {
      const question = this.question();
      untracked(() => void this.list.refresh(question));
    });
  }

  protected readonly selectFilter = oneAtATime(async () => {
    // Opens with the last answer, or with values from the config the first time.
    const paramValues = this.filter() ?? firstFilter(this.availabilityConfig(), this.zone());
    const filter = await this.pickers.open<StaffingFilter>(
      ViewAvailabilityFilterComponent,
      { paramValues, listView: this.listView() },
      'TITLES.FILTER',
    );
    // Closed without an answer, the filter keeps its value, so nothing is asked again.
    if (filter) this.filter.set(filter);
  });

  /**
   * The checks run in this order: a missing patient is reported first, then the sites are
   * compared. For a row with sites 3 and 7, a patient of site 7 closes the view with the choice,
   * while one of site 5 brings the warning. A row without sites leads to neither.
   */
  protected selectStaffList(row: AvailabilityEvent): void {
    const sites = splitList(row.siteId);
    if (!this.patientID()) this.warn('VALIDATION_MESSAGES.SELECT_PATIENT_FOR_VISIT');
    else if (sites.includes(String(this.patientSiteId()))) {
      this.close({ staffData: row, staffId: row.userId });
    } else if (sites.length) this.warn('VALIDATION_MESSAGES.NO_SITE_ACCESS_VISIT_ASSIGN_STAFF');
  }

  protected readonly calendarEventClick = oneAtATime(
    async (action: CalendarAction<AvailabilityEvent>) => {
      // Other operations of the calendar are ignored. The details open read-only, as picking
      // belongs to the list.
      if (action.operation === AppConstants.eventClick) await this.showDetails(action.event);
    },
  );

  /** Who is available may have been booked meanwhile. Without an answer the save still finds it. */
  private fetchBookings(interval: AvailabilityConfig): Observable<Bookings> {
    // Read once, so that the query and the reading of its answer use the same zone.
    const zone = this.zone();
    // The error is caught inside this inner stream: let through, it would end the outer one too,
    // and later questions would get no bookings. `startWith` clears the marks of the former
    // interval while the request runs.
    return this.service.getVisits(visitsQuery(interval, zone), undefined, unseen).pipe(
      map(({ data }) => {
        // An answer whose data isn't a list counts as no visits.
        const visits = Array.isArray(data) ? data : [];
        // Without a `visitKey` input, as for a new visit, every visit that has a key stays in.
        const others = visits.filter(({ visitKey }) => visitKey !== this.visitKey());
        return bookingsIn(interval, zone, others);
      }),
      catchError(() => of(noBookings)),
      startWith(noBookings),
    );
  }

  private warn(message: string): void {
    this.common.showToast({ message, color: 'warning' });
  }
}
