/*
 * Shows the visit calendar and connects it with the list of visits, the filter and the details of
 * a visit. The list belongs to this page alone and holds the zone, type, filter and entries; the
 * calendar reports its days and taps to `takeAction`, which asks the list for visits, opens the
 * details or starts planning. Entering the page moves the calendar to a visit that was just saved,
 * and coming back asks for the visits again. News from others refreshes the list only while the
 * page is in view.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { Privileges } from '../../core/constants/privileges';
import { RoutePaths } from '../../core/constants/route-paths';
import { StartConstants } from '../../core/constants/start-constants';
import { ColorCoding, VisitScheduleConstants } from '../../core/constants/visit-schedule-constants';
import { AfterPaint } from '../../core/helpers/after-paint';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { PermissionService } from '../../core/permissions/permission-service';
import { injectNewsOf } from '../../core/session/news-of';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Modals } from '../../core/ui/modals';
import { NavController } from '../../core/ui/nav-controller';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { SegmentBarComponent, segment } from '../../shared-ui/segment-bar/segment-bar-component';
import type { CalendarAction, DateClick } from '../calendar/calendar.records';
import { VisitCalendarComponent } from '../calendar/visit-calendar-component';
import type { VisitFilterRecord } from '../filter/visit-filter';
import { VisitFilterComponent } from '../filter/visit-filter-component';
import { Pickers } from '../pickers/pickers';
import { siteZone, zoneOptions } from '../rules/visit-time';
import { VisitPermissionService } from '../visit-permission-service';
import type { VisitCalendarEvent } from '../visit.records';
import { ViewModifyEventComponent } from './view-modify-event-component';
import { SavedVisitDay } from './saved-visit-day';
import { slotInZone } from './visit-entries';
import { VisitList } from './visit-list';

/**
 * The values are the calendar types that the list sends with its query. The first segment also
 * lends its title when no value matches.
 */
const segments = [
  {
    ...segment(AppConstants.myVisit, 'LABELS.MY_VISIT_SCHEDULE', 'TITLES.MY_VISITS'),
    id: 'my-visits-button',
  },
  {
    ...segment(AppConstants.allVisit, 'LABELS.ALL_VISIT_SCHEDULES', 'TITLES.ALL_VISITS'),
    id: 'all-visits-button',
  },
];

const colorCategories = [
  { value: ColorCoding.status, text: 'Default (Visit Status)' },
  { value: ColorCoding.therapyType, text: 'Therapy Type' },
  { value: ColorCoding.staff, text: 'Staff/Partner/Resources' },
];

@Component({
  selector: 'app-visits',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    NgTemplateOutlet,
    SegmentBarComponent,
    TranslatePipe,
    VisitCalendarComponent,
  ],
  providers: [VisitList],
  templateUrl: './visits-page.html',
  styleUrl: './visits-page.scss',
})
export class VisitsPage implements Pick<PageWithInput, 'stepBack'> {
  private readonly navCtrl = inject(NavController);
  private readonly permissions = inject(PermissionService);
  private readonly pickers = inject(Pickers);
  private readonly modals = inject(Modals);
  private readonly texts = inject(TextService);
  private readonly calendar = viewChild(VisitCalendarComponent);
  private readonly user = inject(SharedService).userData;
  private readonly savedVisit = inject(SavedVisitDay);
  /**
   * Ionic keeps a page alive beneath the one that covers it, so coming back runs no constructor.
   * The first time, the calendar's report of its days brings the visits, and no extra request is
   * needed.
   */
  private hasBeenLeft = false;
  private isInView = false;

  protected readonly list = inject(VisitList);
  /**
   * Undefined when the user has a preferred zone; a saved visit sets it later.
   */
  protected readonly shownDay = signal(this.list.firstDay);
  protected readonly settings = new AfterPaint();
  protected readonly segments = segments;
  protected readonly colorCategories = colorCategories;
  /** The bar below has room for the colors, too, and leaves the calendar more of a low window. */
  protected readonly isWide = matchMedia('(min-width: 1024px)').matches;
  protected readonly viewVisit = VisitScheduleConstants.viewVisit;
  protected readonly patientPermission = inject(TenantSettings).loggedUserIsPatient();
  protected readonly createOrModifyVisitPermission =
    inject(VisitPermissionService).mayCreateVisits();
  /**
   * A patient is refused even with the privilege.
   */
  protected readonly maySeeAll = computed(
    () =>
      !this.patientPermission &&
      this.permissions.userHasPermission(Privileges.viewAllVisitSchedule),
  );
  protected readonly headerTitle = computed(() =>
    this.patientPermission
      ? 'TITLES.PLAN_CARE_CALENDAR'
      : (segments.find(({ value }) => value === this.list.calendarType()) ?? segments[0]).title,
  );
  /**
   * Undefined until the zones are known. After a failed request the list is empty but not
   * undefined, so `zoneOptions` still runs with the current zone.
   */
  protected readonly zones = computed(() => {
    const offered = this.list.timeZones();
    return offered && zoneOptions(offered, this.list.visitsTimezone());
  });

  /**
   * The modal starts from the filter in force at the tap. Closed without a result it yields
   * undefined, which leaves that filter as it is and sends no request.
   */
  protected readonly showFilter = oneAtATime(async () => {
    const inputs = { calendarType: this.list.calendarType(), current: this.list.filter() };
    this.list.applyFilter(
      await this.pickers.open<VisitFilterRecord>(VisitFilterComponent, inputs, 'TITLES.FILTER'),
    );
  });

  /**
   * Only the visit is passed, so the component's permission inputs stay unset and the user's own
   * privileges decide.
   */
  private readonly showDetails = oneAtATime(async (visitDetails: VisitCalendarEvent) => {
    const popover = await this.modals.createPopover({
      component: ViewModifyEventComponent,
      componentProps: { visitDetails },
      cssClass: 'event-details-popover',
      label: 'TITLES.SCHEDULE_DETAILS',
    });
    await popover.present();
  });

  constructor() {
    // Reduced to a boolean so that further entries don't run the effect again while it stays true.
    // A failure counts as an answer, or the settings would never start without entries.
    const hasAnswer = computed(() => !!this.list.items() || this.list.hasFailed());
    effect(() => hasAnswer() && this.settings.start());
    // News may be dropped while the page is out of view, because `ionViewWillEnter` fetches on
    // return.
    injectNewsOf(StartConstants.deepLinkingStates.scheduleCenter).subscribe(
      () => this.isInView && this.list.refresh(),
    );
  }

  ionViewWillEnter(): void {
    this.isInView = true;
    this.list.tellOfFilter();
    // Taking the day also clears it, so a later return doesn't move the calendar again.
    const saved = this.savedVisit.take();
    if (saved) {
      // The day may differ between zones: a visit at 23:30 on March 1 in New York is at 04:30 on
      // March 2 in a calendar on London time. `new Date` reads a date alone as midnight UTC.
      const { date } = slotInZone(saved, saved.timeZone, this.list.visitsTimezone());
      this.shownDay.set(new Date(date));
    }
    // Somebody else's visit would be missing under "my visits", so the type changes for those who
    // may see all. `showType` fetches by itself, hence the `else`: one return costs one request.
    const isElsewhere = saved && !saved.isOwn && this.list.calendarType() === AppConstants.myVisit;
    if (isElsewhere && this.maySeeAll()) this.list.showType(AppConstants.allVisit);
    else if (this.hasBeenLeft) this.list.fetch();
  }

  ionViewWillLeave(): void {
    this.isInView = false;
    this.hasBeenLeft = true;
  }

  stepBack(): boolean {
    // While no calendar is drawn there is no day list to close, and the answer is false.
    return this.calendar()?.closeDayList() ?? false;
  }

  /**
   * An action for a tapped visit carries the visit's own fields, so it is passed on as the visit.
   * Whatever is neither new days nor a tapped visit is taken as a tapped slot.
   */
  protected takeAction(action: CalendarAction<VisitCalendarEvent>): void {
    if (action.operation === AppConstants.datesSet) void this.list.showDays(action.param);
    else if (action.operation === AppConstants.eventClick) void this.showDetails(action);
    else this.planAt(action.dateTimeParam);
  }

  /** A visit is planned on the clocks of the site, whatever the calendar's show. */
  private planAt(slot: DateClick['dateTimeParam']): void {
    // At 22:00 on March 1 in a Los Angeles calendar, a site in New York gets 01:00 on March 2. A
    // slot without a time is passed on unchanged, so a tapped day stays that day.
    this.createVisit(slotInZone(slot, this.list.visitsTimezone(), siteZone(this.user())));
  }

  /**
   * Without a slot the state is undefined, and the page opens with no time chosen here.
   */
  protected createVisit(selectedDateTime?: DateClick['dateTimeParam']): void {
    const state = selectedDateTime && { selectedDateTime };
    void this.navCtrl.navigateForward(RoutePaths.createVisit, { state });
  }
}
