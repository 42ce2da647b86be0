import {
  Component,
  DestroyRef,
  ElementRef,
  ViewEncapsulation,
  afterRenderEffect,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { VisitScheduleConstants } from '../../core/constants/visit-schedule-constants';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { siteZone, wallOf, wallText } from '../rules/visit-time';
import { VisitPermissionService } from '../visit-permission-service';
import { VisitScheduleService } from '../visit-schedule-service';
import type { CalendarGrid, ShownDates } from './calendar-grid';
import { importCalendarLibrary } from './calendar-library';
import { calendarViews, daysToLoad, firstView } from './calendar-rules';
import type { CalendarAction, CalendarEntry, DateClick } from './calendar.records';

/** Draws visits or availability, and tells its page which days are shown and what was tapped. */
@Component({
  selector: 'app-calendar',
  imports: [LoadFailureComponent, TranslatePipe],
  templateUrl: './visit-calendar-component.html',
  styleUrl: './visit-calendar-component.scss',
  // The grid's elements come from the library, not from a template.
  encapsulation: ViewEncapsulation.None,
})
export class VisitCalendarComponent<Entry extends CalendarEntry> {
  readonly item = input<readonly Entry[] | null>();
  /** `viewVisit` for visits; anything else shows availability. */
  readonly visitPage = input<string>();
  /** The zone of availability; the site's without one. */
  readonly tenantTimezone = input<string | null>();
  /** The zone of visits. */
  readonly visitsTimezone = input<string>();
  readonly visitsPreference = input<string>();
  /**
   * The day to show, as a wall time; without one, today in its zone. The user may move on from it, and
   * each new object leads there again.
   */
  readonly day = input<Date>();
  readonly parentFunction = output<CalendarAction<Entry>>();

  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly visitPermissionService = inject(VisitPermissionService);
  private readonly visitScheduleService = inject(VisitScheduleService);
  private readonly host = viewChild.required<ElementRef<HTMLElement>>('host');

  private readonly library = signal<typeof import('./calendar-grid') | undefined>(undefined);
  protected readonly grid = signal<CalendarGrid<Entry> | undefined>(undefined);
  protected readonly hasFailed = signal(false);
  protected readonly shown = signal<ShownDates | undefined>(undefined);
  protected readonly views = calendarViews;
  protected readonly isVisitMode = computed(
    () => this.visitPage() === VisitScheduleConstants.viewVisit,
  );
  private readonly zone = computed(
    () =>
      (this.isVisitMode() && this.visitsTimezone()) ||
      this.tenantTimezone() ||
      siteZone(this.shared.userData()),
  );

  constructor() {
    this.loadLibrary();
    // The library reads today only once, so another zone needs another grid.
    afterRenderEffect(() => {
      const [library, zone] = [this.library(), this.zone()];
      if (library) untracked(() => this.draw(library.CalendarGrid, zone));
    });
    effect(() => {
      const [grid, entries] = [this.grid(), this.item()];
      if (entries) untracked(() => grid?.show(entries));
    });
    effect(() => {
      const day = this.day();
      if (day) untracked(() => this.grid()?.calendar.gotoDate(day));
    });
    inject(DestroyRef).onDestroy(() => this.grid()?.destroy());
  }

  /** For Back, which closes what lies on top. False when no list is open. */
  closeDayList(): boolean {
    return this.grid()?.closeDayList() ?? false;
  }

  protected loadLibrary(): void {
    this.hasFailed.set(false);
    importCalendarLibrary().then(
      (library) => this.library.set(library),
      () => this.hasFailed.set(true),
    );
  }

  protected async setDefaultView(): Promise<void> {
    const { stored } = this.views.find(({ name }) => name === this.shown()?.view) ?? this.views[0];
    const question = { message: 'LABELS.DEFAULT_VISIT_VIEW', deed: 'BUTTONS.SET_AS_DEFAULT_VIEW' };
    if (!(await this.questions.ask(question))) return;
    const answer = await this.failures.answerOf(
      this.visitScheduleService.setDefaultView(
        stored,
        this.visitsPreference(),
        this.visitsTimezone(),
      ),
    );
    if (!answer) return;
    if (answer.success) {
      this.shared.userData.update((user) => user && { ...user, userVisitDefaultView: stored });
    }
    const outcome = answer.success
      ? 'SUCCESS_MESSAGES.DEFAULT_VISIT_VIEW_SUCCESS'
      : 'ERROR_MESSAGES.ERROR_MSG_EXCEPTION_CATCH';
    this.common.showMessage(outcome);
  }

  private draw(Grid: typeof CalendarGrid, zone: string): void {
    const before = this.grid();
    const isVisitMode = this.isVisitMode();
    const stored = isVisitMode ? this.shared.userData()?.userVisitDefaultView : undefined;
    const view = before?.calendar.view.type ?? firstView(stored);
    const date = before?.calendar.getDate() ?? this.day();
    before?.destroy();
    this.grid.set(
      new Grid<Entry>(this.host().nativeElement, {
        isVisitMode,
        namesPatientFirst: mayActForSeveral(this.shared.userData()),
        zone,
        view,
        date,
        datesSet: (dates) => this.reportDates(dates),
        entryClick: (entry) => this.reportEntry(entry),
        dateClick: (clicked) => this.reportDate(clicked),
      }),
    );
  }

  private reportDates(dates: ShownDates): void {
    const { view, start, end } = dates;
    const before = untracked(this.shown);
    if (before?.view === view && before.start === start) return;
    this.shown.set(dates);
    const param = { ...daysToLoad(start, end, this.isVisitMode()), view };
    this.parentFunction.emit({ operation: AppConstants.datesSet, param });
  }

  /** From the entry itself: the grid drops an end that the autumn change has put before the start. */
  private reportEntry(entry: Entry): void {
    const range = { start: wallText(wallOf(entry.start)), end: wallText(wallOf(entry.end)) };
    const operation = AppConstants.eventClick;
    this.parentFunction.emit({ ...entry, ...range, event: entry, range, operation });
  }

  private reportDate(dateTimeParam: DateClick['dateTimeParam']): void {
    if (!this.isVisitMode()) return;
    if (this.visitPermissionService.mayCreateVisits()) {
      this.parentFunction.emit({ operation: 'dateClick', dateTimeParam });
    } else if (!dateTimeParam.time) {
      // Who can't plan a visit there wants to read what the month has no room for.
      this.grid()?.calendar.changeView(VisitScheduleConstants.timeGridDay, dateTimeParam.date);
    }
  }
}
