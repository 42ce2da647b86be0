import { DestroyRef, Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { Observable, Subscription } from 'rxjs';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import type { Id } from '../../core/helpers/ids';
import { latestNavigation } from '../../core/helpers/latest-navigation';
import { isNotFound } from '../../core/http/request-failure';
import { isSameRecord } from '../../core/helpers/objects';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TimeZones } from '../../core/server-config/time-zones';
import { isVirtualSession } from '../../core/storage/web-storage';
import { CommonService } from '../../core/ui/common-service';
import { LatestVisit } from '../latest-visit';
import { wallText } from '../rules/visit-time';
import { VisitScheduleService } from '../visit-schedule-service';
import type { VisitRecord, VisitViewState } from '../visit.records';
import { ShownVisit, daysToCome, repeats, shownVisit, viewAccess } from './view-rules';

/** What a record names by id only. */
export interface VisitNames {
  locationName?: string;
  chairName?: string;
  therapyTypeName?: string;
  therapyName?: string;
}

/** The visit of the view page. */
@Injectable()
export class ViewedVisitLoader {
  private readonly common = inject(CommonService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly visitScheduleService = inject(VisitScheduleService);
  private readonly isVirtual = isVirtualSession();
  private readonly latest = inject(LatestVisit);
  private readonly overlay = inject(BusyOverlay);

  private readonly shown = signal<ShownVisit | undefined>(undefined);
  private readonly lookedUp = signal<VisitNames>({});
  private requestParams?: Partial<VisitViewState>;
  private requests = new Subscription();

  private readonly failed = signal(false);
  /** Stays for whoever has no calendar to go to, and after an answer without a visit. */
  readonly hasFailed = this.failed.asReadonly();
  /** Unset while it is loaded. */
  readonly visit = this.shown.asReadonly();
  readonly names = this.lookedUp.asReadonly();
  readonly access = computed(() => {
    const visit = this.shown();
    return visit && viewAccess(visit, this.shared.userData(), this.isVirtual);
  });

  /** An action that detaches an occurrence answers with another one. */
  visitKey = '';

  /** Opened from a push or a link, which name no occurrence. */
  get isCalendarViewDisabled(): boolean {
    return this.requestParams?.disableCalendarView === true || !this.requestParams?.startDate;
  }

  get isChatLocked(): boolean {
    return this.requestParams?.isChatLocked === true;
  }

  constructor() {
    const router = inject(Router);
    inject(ActivatedRoute)
      .paramMap.pipe(takeUntilDestroyed())
      .subscribe((params) => {
        this.requestParams = latestNavigation(router)?.extras.state?.['data'];
        this.visitKey = params.get('visitKey') ?? '';
        if (this.visitKey) this.getVisitById();
        else this.common.redirectPage(RoutePaths.scheduleCenterVisits);
      });
    inject(TimeZones)
      .getAllTimeZones()
      .pipe(takeUntilDestroyed())
      // The zone is shown by its id then.
      .subscribe({ error: () => undefined });
    inject(DestroyRef).onDestroy(() => this.requests.unsubscribe());
  }

  /** After an action. Whoever came by a link sees the visit anew. */
  navigateToCalendarView(): void {
    if (this.isOpenedByLink()) this.getVisitById();
    else this.common.redirectToPage(RoutePaths.scheduleCenterVisits);
  }

  getVisitById(): void {
    this.failed.set(false);
    this.requests.unsubscribe();
    this.requests = new Subscription();
    this.shown.set(undefined);
    this.lookedUp.set({});
    const request = this.visitScheduleService.getVisits({}, this.visitKey).subscribe({
      next: ({ data }) => {
        if (data?.error) this.giveUp('ERROR_MESSAGES.VISIT_NOT_THERE');
        else if (data) void this.show({ ...data, visitKey: this.visitKey });
        else this.failed.set(true);
      },
      error: (error: unknown) =>
        isNotFound(error) ? this.giveUp('ERROR_MESSAGES.VISIT_NOT_THERE') : this.giveUp(),
    });
    this.requests.add(request);
  }

  /**
   * The visit as it is now, which the page then shows, too. 'gone' if there is none any more, and
   * nothing without an answer: the user has been told of both.
   */
  async fetchLatest(
    { start, end }: ShownVisit,
    isWholeSeries: boolean,
  ): Promise<ShownVisit | 'gone' | undefined> {
    const day = { startDate: wallText(start), endDate: wallText(end), mayBeDetached: true };
    const found = await this.overlay.during(
      this.latest.fetch(this.visitKey, isWholeSeries ? undefined : day),
    );
    if (!found || found === 'gone') return found;
    const record = { ...found, visitKey: found.visitKey || this.visitKey };
    if (!isSameRecord(record, this.shown()?.record ?? {})) {
      this.lookedUp.set({});
      this.take(record, await this.daysToCome(record));
    }
    return this.shown();
  }

  /** One day of a series as it is now, or the whole series with its next day. */
  private async show(series: VisitRecord): Promise<void> {
    const { requests } = this;
    const { startDate, endDate } = this.requestParams ?? {};
    const record =
      startDate && endDate
        ? await this.latest.onDay(series, { startDate, endDate, mayBeDetached: true })
        : series;
    const days = await this.daysToCome(series);
    if (requests.closed) return;
    // Without an answer the series tells most of it.
    if (record !== 'moved') return this.take(record ?? series, days);
    this.common.showMessage('MESSAGES.VISIT_DAY_HAS_CHANGED');
    this.common.redirectPage(RoutePaths.scheduleCenterVisits);
  }

  /** Of a series that was opened without a day. */
  private async daysToCome(record: VisitRecord): Promise<readonly number[] | undefined> {
    if (!repeats(record) || !this.isCalendarViewDisabled) return undefined;
    // A link opens its one visit, and no list.
    return this.isOpenedByLink() ? daysToCome(record) : this.latest.daysToCome(record);
  }

  private take(record: VisitRecord, days?: readonly number[]): void {
    const service = this.visitScheduleService;
    this.visitKey = record.visitKey;
    this.shown.set(shownVisit(record, this.requestParams, days));
    this.lookUp(record.visitTypeLocation, (id) => service.getVisitTypeLocation(id));
    this.lookUp(record.visitChair, (id) => service.getVisitChair(id));
    if (!this.settings.isEnableConfig(ConfigKeys.visitEnableTherapyFields)) return;
    this.lookUp(record.therapyType, (id) => service.getTherapyType(id));
    this.lookUp(record.dosageAppointment, (id) => service.getDosageAppointment(id));
  }

  private lookUp(id: Id | null, ask: (id: Id) => Observable<VisitNames>): void {
    if (!id || String(id) === '0') return;
    const request = ask(id).subscribe({
      // A therapy may name its type too; what is known already stays.
      next: (found) => this.lookedUp.update((names) => ({ ...found, ...names })),
      error: () => undefined,
    });
    this.requests.add(request);
  }

  isOpenedByLink(): boolean {
    return !!this.shared.userData()?.appLessSession || isVirtualSession();
  }

  private giveUp(reason = 'ERROR_MESSAGES.TECHNICAL_DIFFICULTY_TRY_AGAIN'): void {
    if (this.isOpenedByLink()) return this.failed.set(true);
    this.common.showMessage(reason);
    this.common.redirectPage(RoutePaths.scheduleCenterVisits);
  }
}
