/*
 * Shows availability in a calendar, either the user's own or that of other staff, and leads on to
 * adding, changing or deleting entries. A load needs the filters and the range of days that the
 * calendar reports; a change of mode, filter or range ends in loadAvailability(). A tapped entry
 * opens a popover, whose result goes to deleteAvailability() or, as navigation state, to the form
 * page. After a delete the list is loaded again, because its rows help to tell whether the delete
 * worked.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../../core/constants/app-constants';
import { ConfigKeys } from '../../../core/constants/config-keys';
import { Privileges } from '../../../core/constants/privileges';
import { RoutePaths } from '../../../core/constants/route-paths';
import { isBlank } from '../../../core/helpers/blank';
import { toIsoDateTime } from '../../../core/helpers/dates';
import { oneAtATime } from '../../../core/helpers/one-at-a-time';
import { PermissionService } from '../../../core/permissions/permission-service';
import { SharedService } from '../../../core/state/shared-service';
import { CommonService } from '../../../core/ui/common-service';
import { NavController } from '../../../core/ui/nav-controller';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import type { PageWithInput } from '../../../core/unsent/unsaved-input';
import {
  type CalendarAction,
  type DatesSet,
  VisitCalendarComponent,
  VisitScheduleService,
  siteZone,
  wallOf,
} from '../../../schedule-center';
import { FooterComponent } from '../../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../../shared-ui/load-failure/load-failure-component';
import { SegmentBarComponent, segment } from '../../../shared-ui/segment-bar/segment-bar-component';
import { type Span, spanBetween } from '../../timing/span';
import { AvailabilityChoosers } from '../availability-choosers';
import { injectAvailabilityList } from '../availability-list';
import type { AvailabilityEvent, AvailabilityFormState } from '../availability.records';
import { ChooserFieldComponent } from '../../chooser-field-component';
import { injectDetailsPopover } from '../event-details-component';
import { lostAnswer, replyTo } from '../../answer-or-nothing';
import { ManageFilters } from './manage-filters';

/** The calendar of the user's own availability or, for those who manage it, of other staff's. */
@Component({
  selector: 'app-manage',
  imports: [
    ChooserFieldComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    SegmentBarComponent,
    TranslatePipe,
    VisitCalendarComponent,
  ],
  providers: [ManageFilters],
  templateUrl: './manage-page.html',
  styleUrls: ['../calendar-page.scss', './manage-page.scss'],
})
export class ManagePage implements Pick<PageWithInput, 'stepBack'> {
  private readonly calendar = viewChild(VisitCalendarComponent);
  private readonly common = inject(CommonService);
  private readonly navCtrl = inject(NavController);
  private readonly permissions = inject(PermissionService);
  private readonly service = inject(VisitScheduleService);
  private readonly user = inject(SharedService).userData;
  private readonly settingsPopover = injectDetailsPopover();

  /**
   * Undefined until the calendar first reports its days; nothing is loaded before that.
   */
  private range?: DatesSet['param'];
  /**
   * True once the page has been left. The constructor already covers the first entry, so
   * ionViewWillEnter() must not repeat its work.
   */
  private pageRender = false;

  protected readonly filters = inject(ManageFilters);
  protected readonly list = injectAvailabilityList();
  protected readonly siteFilter = inject(AvailabilityChoosers).hasSites();
  protected readonly homePath = RoutePaths.home;
  protected readonly modes = [
    {
      ...segment(AppConstants.myAvailability, 'LABELS.MY_AVAILABILITY'),
      id: 'my-availability-button',
    },
    { ...segment(AppConstants.otherStaff, 'LABELS.OTHER_STAFF'), id: 'other-staff-button' },
  ];
  protected readonly managesOthers = computed(() =>
    this.permissions.userHasPermission(Privileges.manageStaffAvailability),
  );
  /**
   * Takes the name configured for the site, then the tenant's, then siteZone(); an empty name
   * falls through as well. Requests don't use this name but siteZone() itself.
   */
  protected readonly timeZoneName = computed(() => {
    const user = this.user();
    const ofSite = isBlank(user?.mySiteinfo)
      ? ''
      : user.siteConfigs?.[ConfigKeys.timezoneNameValue];
    return ofSite || user?.config?.[ConfigKeys.tenantTimezoneNameValue] || siteZone(user);
  });

  constructor() {
    // No range is known yet, so this only restores the filters, and the load waits for the
    // calendar.
    this.userChange(AppConstants.myAvailability);
  }

  /**
   * A return to the page goes back to the user's own availability, whatever mode was shown before.
   * The reload also brings in what was saved meanwhile.
   */
  ionViewWillEnter(): void {
    if (this.pageRender) this.userChange(AppConstants.myAvailability);
  }

  ionViewWillLeave(): void {
    this.pageRender = true;
  }

  stepBack(): boolean {
    // If the calendar isn't rendered, there is no day list to close and the result is false.
    return this.calendar()?.closeDayList() ?? false;
  }

  protected userChange(mode: string): void {
    // Comes first, since both isApplied() and the load read the filters that it sets.
    this.filters.restore(mode);
    this.common.notifySearchFilterApplied(this.filters.isApplied());
    void this.loadAvailability();
  }

  protected readonly choose = oneAtATime(
    async (chooser: 'selectSite' | 'selectClinician' | 'selectAvailability') => {
      // The argument is the name of a ManageFilters method. A chooser closed without a choice
      // gives false, and the list stays as it is.
      if (!(await this.filters[chooser]())) return;
      this.common.notifySearchFilterApplied(false);
      void this.loadAvailability();
    },
  );

  protected loadCalendarEvents(action: CalendarAction<AvailabilityEvent>): void {
    if (action.operation === AppConstants.datesSet) {
      // Stored before the load, which reads it from the field.
      this.range = action.param;
      void this.loadAvailability();
    } else if (action.operation === AppConstants.eventClick) {
      void this.openEntry(action.event);
    }
  }

  protected goToAddSchedule(edit: Partial<AvailabilityFormState> = {}): void {
    const { clinician, selectedUserId } = this.filters.record();
    const owner = this.filters.showClinician()
      ? { name: clinician, userId: selectedUserId }
      : { name: this.user()?.displayName ?? '', userId: this.user()?.userId ?? '' };
    // edit is spread last, so its values win. A plain add keeps the owner's name and the manage
    // source; openEntry() replaces both and adds the event details, while userId still comes from
    // the owner.
    const data: AvailabilityFormState = { ...owner, source: AppConstants.manage, ...edit };
    void this.navCtrl.navigateForward(RoutePaths.scheduleCenterCreate, { state: { data } });
  }

  /** Waits for the calendar's first report of its days. True once the list is up to date. */
  private async loadAvailability(): Promise<boolean> {
    if (!this.range) return false;
    return this.list.load({
      ...this.filters.filterParams(),
      tenantTimeZoneName: siteZone(this.user()),
      startIntervalTime: toIsoDateTime(this.range.startIntervalTime, AppConstants.startOfDay),
      endIntervalTime: toIsoDateTime(this.range.endIntervalTime, AppConstants.endOfDay),
    });
  }

  /**
   * No result means that nothing happens, and any result other than a delete opens the form for a
   * change.
   */
  private readonly openEntry = oneAtATime(async (entry: AvailabilityEvent) => {
    const result = await this.settingsPopover(entry);
    // Both branches need the entry's start and end as separate dates and times, so they are split
    // once here.
    const span = spanBetween(wallOf(entry.start), wallOf(entry.end));
    if (result?.action === AppConstants.delete) {
      await this.deleteAvailability(entry, span, !!result.isSingle);
    } else if (result) {
      const { startDate: start, endDate: end, startTime, endTime } = span;
      const eventDetails = { id: entry.availabilityKey, start, end, startTime, endTime };
      this.goToAddSchedule({ name: entry.staffName, source: AppConstants.update, eventDetails });
    }
  });

  /** One occurrence, or all from that on. */
  private async deleteAvailability(
    entry: AvailabilityEvent,
    occurrence: Span,
    isSingle: boolean,
  ): Promise<void> {
    const editType = AppConstants.editType[isSingle ? 'single' : 'series'];
    // The days of a series share a key, so only key and start together tell one occurrence from
    // another.
    const isSame = (one: AvailabilityEvent, other: AvailabilityEvent) =>
      one.availabilityKey === other.availabilityKey && one.start === other.start;
    // Taken before the request, because the reload replaces the rows. If Monday and Tuesday of a
    // series are listed and Monday is deleted, only Tuesday is kept here. When the new list has
    // just Tuesday, Monday is gone; when it also has a row of the same person that wasn't there
    // before, such as Monday an hour later, the delete isn't taken as done.
    const others = this.list.rows().filter((row) => !isSame(row, entry));
    // An entry that doesn't repeat is named by its key alone. For a series the dates and times go
    // along, to say which occurrence is meant.
    const named = entry.repeatType === AppConstants.none ? undefined : occurrence;
    const answer = await replyTo(
      this.service.deleteAvailability(entry.availabilityKey, { editType, ...named }),
    );
    // What the list has to say would take the place of the outcome.
    const isLoaded = await this.loadAvailability();
    // Others may have moved it, or changed this day alone, which then has a key of its own.
    const isEntry = (row: AvailabilityEvent) =>
      row.userId === entry.userId && !others.some((other) => isSame(other, row));
    // The answer may have been lost, or somebody else was quicker.
    const isGone = answer?.success || (isLoaded && !this.list.rows().some(isEntry));
    // A success from the server is enough, even if the reload failed. Without one, the list
    // decides, and only if it was really loaded, since old or missing rows would prove nothing.
    if (isGone) this.common.showMessage('SUCCESS_MESSAGES.VISIT_STAFF_SCHEDULE_DELETE_SUCCESS');
    // A slow server may still be at it.
    else if (answer === lostAnswer) this.common.showMessage('ERROR_MESSAGES.MAY_HAVE_WORKED');
    else this.common.showMessage('ERROR_MESSAGES.VISIT_STAFF_SCHEDULE_DELETE_FAIL');
  }
}
