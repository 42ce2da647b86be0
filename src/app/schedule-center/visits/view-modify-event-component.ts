/*
 * Shows the main details of one visit and leads on to its view page or its edit page. What is
 * displayed is computed from the visit handed in, whose `start` and `end` are already on the
 * clocks of the zone that the calendar shows, so nothing is converted for display. The rights
 * decide whether editing is offered, and `isDue` builds on that decision. Both ways out close the
 * popover first and then hand the next page its data as navigation state.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { StaffStatus } from '../../core/constants/visit-schedule-constants';
import { DatePattern, formatWallTime } from '../../core/helpers/date-patterns';
import { pathSegment } from '../../core/helpers/path-segment';
import { TimeZones } from '../../core/server-config/time-zones';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { NavController } from '../../core/ui/nav-controller';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FactListComponent } from '../../shared-ui/fact-list/fact-list-component';
import { injectClose } from '../inject-close';
import { shouldShowModifyButton } from '../rules/visit-permissions';
import { staffStatusOf } from '../rules/visit-status';
import { isOfOtherClocks, nowIn, wallOf, zoneConverter } from '../rules/visit-time';
import { VisitPermissionService } from '../visit-permission-service';
import type { VisitCalendarEvent, VisitEditState, VisitViewState } from '../visit.records';

const { ymd, hhmm0, mmddyy, h1ma } = AppConstants.dateFormat;

/**
 * An absent date-time gives an empty text, which `when` and `facts` then leave out.
 */
const shown = (dateTime: string | undefined, pattern: DatePattern) =>
  dateTime ? formatWallTime(wallOf(dateTime), pattern) : '';

/** What a tap on a visit shows: its main details, and the ways to view and to edit it. */
@Component({
  selector: 'app-view-modify-event',
  imports: [FactListComponent, TranslatePipe],
  templateUrl: './view-modify-event-component.html',
  styleUrl: './view-modify-event-component.scss',
})
export class ViewModifyEventComponent {
  /**
   * Unset when the component is opened by its route rather than by the calendar, so each computed
   * value has to cope without a visit.
   */
  readonly visitDetails = input<VisitCalendarEvent>();
  // The user's own privileges count for each of these that is not given.
  readonly allowRoleVisitPermission = input<boolean>();
  readonly createModifyOwnVisitPermission = input<boolean>();
  readonly allowEditCompletedVisitsPermission = input<boolean>();

  private readonly navCtrl = inject(NavController);
  private readonly timeZones = inject(TimeZones);
  private readonly user = inject(SharedService).userData;
  private readonly isPatient = inject(TenantSettings).loggedUserIsPatient();
  private readonly visitPermissionService = inject(VisitPermissionService);

  protected readonly closePopover = injectClose();
  protected readonly editType = AppConstants.editType;
  protected readonly asksScope = signal(false);
  protected readonly repeats = computed(
    () => this.visitDetails()?.repeatType !== AppConstants.none,
  );

  /** What most people open the details for. */
  protected readonly when = computed(() => {
    // A missing time takes its separator with it. A start at 2027-03-01T09:00 with an end gives
    // "Monday, March 1, " and the two times around a dash; with no end, the start's time stands
    // alone; without a visit the text is empty.
    const { start, end } = this.visitDetails() ?? {};
    const times = [start, end].filter(Boolean).map((time) => shown(time, h1ma));
    return [shown(start, 'dddd, MMMM D'), times.join(' – ')].filter(Boolean).join(', ');
  });

  /** Named where the device or the visit's own page shows another hour. */
  protected readonly zoneName = computed(() => {
    const { start, timeZone, locationTimeZone } = this.visitDetails() ?? {};
    if (!start || !timeZone) return '';
    const wall = wallOf(start);
    // Compares clocks at this moment, not zone names. If the calendar shows Chicago and the visit
    // is in New York, 09:00 converts to 08:00, so the zones differ and the name is shown. Between
    // New York and Toronto 09:00 stays 09:00, and only the device's clocks can still call for the
    // name.
    const isOwn = !locationTimeZone || zoneConverter(timeZone)(wall, locationTimeZone) === wall;
    return isOwn && !isOfOtherClocks(wall, timeZone) ? '' : this.timeZones.nameOf(timeZone);
  });

  /**
   * Rows without a value are dropped and the rest keep this order. Date and times are those of the
   * shown zone, the same as in `when`.
   */
  protected readonly facts = computed(() => {
    const visit = this.visitDetails();
    return [
      { label: 'LABELS.PATIENT_NAME', value: visit?.patientName },
      { label: 'LABELS.VISIT_TITLE', value: visit?.visitTitle },
      { label: 'LABELS.VISIT_THERAPY', value: visit?.visitTherapyName },
      { label: 'LABELS.VISIT_THERAPY_TYPE', value: visit?.visitTherapy },
      { label: 'LABELS.VISIT_CLINICIAN', value: visit?.clinicianNames },
      { label: 'LABELS.VISIT_RESOURCE', value: visit?.chairName },
      { label: 'LABELS.VISIT_LOCATION', value: visit?.visitLocationName },
      { label: 'LABELS.SITE', value: visit?.siteName },
      { label: 'LABELS.SCHEDULE_START_DATE', value: shown(visit?.start, mmddyy) },
      { label: 'LABELS.SCHEDULE_START_TIME', value: shown(visit?.start, h1ma) },
      { label: 'LABELS.SCHEDULE_END_TIME', value: shown(visit?.end, h1ma) },
      { label: 'LABELS.VISIT', value: visit?.visitStatus },
      { label: 'LABELS.VISIT_DETAILS', value: visit?.visitationDetails },
    ].filter(({ value }) => value);
  });

  protected readonly isShowModifyButton = computed(() => {
    const rules = this.visitPermissionService;
    const context = rules.getViewModifyContext({
      visitDetails: this.visitDetails(),
      allowRoleVisitPermission: this.allowRoleVisitPermission(),
      createModifyOwnVisitPermission: this.createModifyOwnVisitPermission(),
    });
    // With `??` a given `false` stands; only an input that was left out falls back to the user's
    // own privilege.
    const mayEditCompleted =
      this.allowEditCompletedVisitsPermission() ?? rules.mayEditCompletedVisits();
    // A patient never gets the button, whatever the context allows.
    return !this.isPatient && shouldShowModifyButton(context, mayEditCompleted);
  });

  /** The user's own visit, confirmed and of today or before: what is left is to start or stop it. */
  protected readonly isDue = computed(() => {
    const visit = this.visitDetails();
    if (!visit || !this.isShowModifyButton()) return false;
    // Both ids are turned into numbers, so that "42" and 42 match. Without a user this is NaN,
    // which equals nothing, and the visit is not due.
    const ownId = Number(this.user()?.userId);
    // The dates are compared as text, which relies on a pattern with the year first, then month
    // and day. Today is taken in the zone of `start`, so a visit at 23:00 counts as due from the
    // midnight that begins its day there.
    return (
      staffStatusOf(visit) === StaffStatus.confirmed &&
      !!visit.visitStaffData?.some(({ userId }) => Number(userId) === ownId) &&
      shown(visit.start, ymd) <= formatWallTime(nowIn(visit.timeZone), ymd)
    );
  });

  /**
   * Hands on `startDate` and `endDate`, which are in the visit's own zone, and not `start` and
   * `end`, which follow the calendar's zone. They tell the page which occurrence of a series was
   * tapped.
   */
  protected view({ visitKey, startDate, endDate }: VisitCalendarEvent): void {
    const data: VisitViewState = { visitKey, disableCalendarView: false, startDate, endDate };
    this.leaveFor(RoutePaths.scheduleCenterVisitsView, visitKey, { data });
  }

  /**
   * Splits each date-time into a date and a time. The spread has to come first, since `start` and
   * `end` then replace the full date-times that it copies. All four are still on the clocks of
   * `timeZone`, which travels along in the copy.
   */
  protected modify(visit: VisitCalendarEvent, editType: number): void {
    const data = {
      ...visit,
      start: shown(visit.start, ymd),
      end: shown(visit.end, ymd),
      startTime: shown(visit.start, hhmm0),
      endTime: shown(visit.end, hhmm0),
    };
    const state: VisitEditState = { data, editType };
    this.leaveFor(RoutePaths.createVisit, visit.visitKey, state);
  }

  /**
   * The key goes into the path and the rest into the state, whose shape is up to the caller: the
   * view page gets only `data`, the edit page `data` and `editType`.
   */
  private leaveFor(path: string, visitKey: string, state: object): void {
    this.closePopover();
    void this.navCtrl.navigateForward(`${path}/${pathSegment(visitKey)}`, { state });
  }
}
