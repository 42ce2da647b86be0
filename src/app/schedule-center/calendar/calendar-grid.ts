// eslint-disable-next-line @typescript-eslint/triple-slash-reference -- ambient, so it can't be imported
/// <reference path="./calendar-styles.d.ts" />
import { Calendar, type EventDisplayInfo, type EventInput } from 'fullcalendar';
import dayGrid from 'fullcalendar/daygrid';
import interaction from 'fullcalendar/interaction';
import skeletonStyles from 'fullcalendar/skeleton.css' with { loader: 'text' };
import classicTheme from 'fullcalendar/themes/classic';
import themeStyles from 'fullcalendar/themes/classic/theme.css' with { loader: 'text' };
import timeGrid from 'fullcalendar/timegrid';
import { AppConstants } from '../../core/constants/app-constants';
import { VisitScheduleConstants } from '../../core/constants/visit-schedule-constants';
import { nextPaint } from '../../core/helpers/after-paint';
import { diff } from '../../core/helpers/date-math';
import { nowIn, wallOf, wallText } from '../rules/visit-time';
import { entryText } from './calendar-rules';
import type { CalendarEntry, DateClick } from './calendar.records';
import { type Timed, thinOut } from './crowded-days';
import { firstHour, fitSideBySide } from './shown-hours';

// The only file that knows the calendar library. It loads with the first calendar, styles and all.
document.head.append(
  Object.assign(document.createElement('style'), { textContent: skeletonStyles + themeStyles }),
);

export interface ShownDates {
  view: string;
  title: string;
  start: number;
  /** The midnight after the last day. */
  end: number;
}

export interface GridSettings<Entry> {
  isVisitMode: boolean;
  namesPatientFirst: boolean;
  /** Decides only where today and the now-line are. */
  zone: string;
  view: string;
  date?: Date;
  datesSet(dates: ShownDates): void;
  entryClick(entry: Entry): void;
  dateClick(clicked: DateClick['dateTimeParam']): void;
}

type Placed<Entry> = Timed & { entry: Entry };

const availabilityBorder = '#3a87ad';

/** The library puts a day's list beside the day, however much of it is then below the screen. */
function keepInSight(list: HTMLElement): void {
  const marginPx = 8;
  const hiddenPx = list.getBoundingClientRect().bottom + marginPx - window.innerHeight;
  if (hiddenPx <= 0) return;
  list.style.top = `${Math.max(marginPx, parseFloat(list.style.top) - hiddenPx)}px`;
}

/** A text that may go on in the next line where the pattern matches. */
function breakable(text: string, at: RegExp): Node[] {
  return text
    .split(at)
    .flatMap((part, place) => [
      ...(place ? [document.createElement('wbr')] : []),
      document.createTextNode(part),
    ]);
}

/** The same entry, or its visit at another time: the ids of entries begin with the visit's. */
function successorOf(id: string, entries: readonly CalendarEntry[]): string | undefined {
  const ids = entries.map((entry) => String(entry.id));
  if (ids.includes(id)) return id;
  const [visit] = id.split('_');
  return ids.find((each) => each.startsWith(`${visit}_`));
}

const markToday =
  (name: string) =>
  ({ isToday, inPopover }: { isToday: boolean; inPopover: boolean }) =>
    isToday && !inPopover ? `${name} calendar-today` : name;

const isMonth = (start: Date, end: Date) => diff(end.getTime(), start.getTime(), 'weeks') > 1;

/** The month, week and day grids. They run in UTC, where a wall time stays what it is. */
export class CalendarGrid<Entry extends CalendarEntry> {
  readonly calendar: Calendar;

  private entries: Placed<Entry>[] = [];
  private month?: ReturnType<typeof thinOut<Placed<Entry>>>;
  private openedDay?: number;
  /** Those of the dates just opened, which may still be on their way. */
  private awaitsEntries = true;
  private width = 0;
  private readonly widthWatch = new ResizeObserver(([{ contentRect }]) => {
    this.width = contentRect.width;
    this.fitWidth();
  });

  /** The entries that a month leaves out come after the list has opened. */
  private readonly listWatch = new ResizeObserver(([{ target }]) =>
    keepInSight(target as HTMLElement),
  );

  constructor(
    host: HTMLElement,
    private readonly settings: GridSettings<Entry>,
  ) {
    const entryOf = ({ event }: Pick<EventDisplayInfo, 'event'>) =>
      event.extendedProps['entry'] as Entry;
    this.calendar = new Calendar(host, {
      plugins: [classicTheme, dayGrid, timeGrid, interaction],
      timeZone: 'UTC',
      now: () => wallText(nowIn(settings.zone) || nowIn(undefined)),
      initialView: settings.view,
      initialDate: settings.date,
      headerToolbar: false,
      views: {
        dayGridMonth: {
          dayMaxEvents: 2,
          titleFormat: { month: 'long', year: 'numeric' },
          moreLinkContent: ({ text, num }) => ({ domNodes: [this.moreLabel(text, num)] }),
          moreLinkHint: 'Show all',
          moreLinkClick: ({ date }) => this.openDay(date.getTime()),
        },
        timeGridWeek: {
          height: '100%',
          // A phone's week has room for a letter, and two of those are the same.
          dayHeaderContent: ({ text, date, isNarrow }) =>
            isNarrow ? `${text}\n${date.getUTCDate()}` : text,
          titleFormat: { month: 'short', day: 'numeric', year: 'numeric' },
        },
        timeGridDay: {
          height: '100%',
          titleFormat: { month: 'long', day: 'numeric', year: 'numeric' },
        },
      },
      // A week needs the entries that its month was drawn without.
      lazyFetching: false,
      allDaySlot: false,
      height: 'auto',
      expandRows: true,
      fixedWeekCount: false,
      showNonCurrentDates: false,
      selectable: true,
      nowIndicator: true,
      slotEventOverlap: false,
      // In what it takes for a short one, the library centers the text, and so cuts off the time.
      eventShortHeight: 0,
      // Neither is shown, but the library would format them at every drawing.
      displayEventTime: false,
      weekNumberFormat: () => '',
      dayCellFormat: ({ date }) => String(date.day),
      eventDisplay: 'block',
      eventInteractive: true,
      eventClass: 'calendar-entry',
      dayCellClass: 'calendar-day',
      dayRowClass: 'calendar-week',
      dayHeaderInnerClass: markToday('calendar-day-name'),
      slotHeaderInnerClass: 'calendar-hour',
      slotHeaderContent: ({ text }) => ({ domNodes: breakable(text, /(?=[ap]m$)/) }),
      dayCellTopClass: 'calendar-day-top',
      dayCellTopInnerClass: markToday('calendar-day-number'),
      rowMoreLinkClass: 'calendar-more in-row',
      columnMoreLinkClass: 'calendar-more in-column',
      popoverClass: 'calendar-more-list',
      popoverCloseClass: 'calendar-more-close',
      eventContent: (info) => {
        const isAmongHours = info.view.type !== VisitScheduleConstants.dayGridMonth;
        return { domNodes: [this.label(entryOf(info), isAmongHours)] };
      },
      eventDidMount: (info) => {
        this.paint(info.el, entryOf(info), info.isStart && info.isEnd);
        info.el.dataset['entry'] = String(entryOf(info).id);
        const list = info.el.closest('.calendar-more-list');
        if (list) this.listWatch.observe(list);
      },
      eventClick: (info) => settings.entryClick(entryOf(info)),
      dateClick: ({ date, allDay }) => {
        const [day, time] = date.toISOString().split('T');
        settings.dateClick(allDay ? { date: day } : { date: day, time: time.slice(0, 5) });
      },
      datesSet: ({ view }) => {
        host.dataset['view'] = view.type;
        this.awaitsEntries = true;
        this.fitWidth();
        this.showFirstHour();
        settings.datesSet({
          view: view.type,
          title: view.title,
          start: view.currentStart.getTime(),
          end: view.currentEnd.getTime(),
        });
      },
    });
    this.calendar.render();
    this.widthWatch.observe(host);
  }

  show(entries: readonly Entry[]): void {
    void this.keepFocus(entries);
    this.entries = entries
      .filter(({ id }) => id)
      .map((entry) => ({ entry, start: wallOf(entry.start), end: wallOf(entry.end) }));
    if (this.calendar.getEventSources().length > 0) this.calendar.refetchEvents();
    else if (this.entries.length > 0) {
      this.calendar.addEventSource(({ start, end }, answer) => answer(this.eventsFor(start, end)));
    }
    if (!this.awaitsEntries || this.entries.length === 0) return;
    this.showFirstHour();
    this.awaitsEntries = false;
  }

  destroy(): void {
    this.widthWatch.disconnect();
    this.listWatch.disconnect();
    this.calendar.destroy();
  }

  /** The list of a crowded day, which lies over the page. */
  closeDayList(): boolean {
    const close = document.querySelector<HTMLElement>('.calendar-more-close');
    close?.click();
    return close !== null;
  }

  /** One infusion at night must not hide the day's visits, which a phone has no room for beside it. */
  private showFirstHour(): void {
    const { currentStart, currentEnd } = this.calendar.view;
    const [start, end] = [currentStart.getTime(), currentEnd.getTime()];
    if (isMonth(currentStart, currentEnd)) return;
    const hour = firstHour(this.entries, { start, end, now: nowIn(this.settings.zone) });
    // The option counts for a grid that is yet to be drawn.
    this.calendar.setOption('scrollTime', hour);
    this.calendar.scrollToTime(hour);
  }

  private fitWidth(): void {
    const { currentStart, currentEnd } = this.calendar.view;
    if (!this.width || isMonth(currentStart, currentEnd)) return;
    const days = diff(currentEnd.getTime(), currentStart.getTime(), 'days');
    const rem = parseFloat(getComputedStyle(document.documentElement).fontSize);
    this.calendar.setOption('eventMaxStack', fitSideBySide(this.width, days, rem));
    // Half an hour, whose text must grow with the user's.
    this.calendar.setOption('slotMinHeight', 1.5625 * rem);
  }

  /** The library places every entry that it is given, twice, though a month shows two a day. */
  private eventsFor(start: Date, end: Date): EventInput[] {
    this.month = isMonth(start, end) ? thinOut(this.entries, this.openedDay) : undefined;
    // The library leaves a link alone as long as it hides equally many itself.
    this.calendar.el
      .querySelectorAll<HTMLElement>('.calendar-more [data-hidden]')
      .forEach((label) => this.countHidden(label));
    return (this.month?.kept ?? this.entries).map((timed) => this.eventOf(timed));
  }

  private openDay(day: number): void {
    if (!this.month?.leftOutOn(day)) return;
    this.openedDay = day;
    this.calendar.refetchEvents();
  }

  private moreLabel(text: string, hidden: number): HTMLElement {
    const label = document.createElement('span');
    label.textContent = text;
    label.dataset['hidden'] = String(hidden);
    // The link's day is known only once the label is in its cell.
    queueMicrotask(() => this.countHidden(label));
    return label;
  }

  /** Counts what the library hides and what it wasn't given. */
  private countHidden(label: HTMLElement): void {
    const day = wallOf(label.closest<HTMLElement>('[data-date]')?.dataset['date']);
    const hidden = Number(label.dataset['hidden']) + (this.month?.leftOutOn(day) ?? 0);
    label.textContent = label.textContent.replace(/\d+/, String(hidden));
  }

  private eventOf({ entry, start, end }: Placed<Entry>): EventInput {
    const textColor = this.settings.isVisitMode ? undefined : AppConstants.whiteColor;
    return {
      id: String(entry.id),
      start,
      end: end || undefined,
      color: entry.backgroundColor,
      contrastColor: entry.textColor ?? textColor,
      extendedProps: { entry },
    };
  }

  private label(entry: Entry, isAmongHours: boolean): HTMLElement {
    const label = document.createElement('span');
    label.className = 'calendar-entry-text';
    const { isVisitMode, namesPatientFirst } = this.settings;
    const hasOneLine = isAmongHours && diff(wallOf(entry.end), wallOf(entry.start), 'minutes') < 60;
    const options = { hasOneLine, namesPatientFirst };
    const { above = '', time, until, rest } = entryText(entry, isVisitMode, options);
    const part = (name: string, ...nodes: (Node | string)[]) => {
      const span = document.createElement('span');
      span.className = `calendar-entry-${name}`;
      span.append(...nodes);
      return span;
    };
    // A day on a phone may have room for the hour alone, and then the minutes come below it.
    label.append(above, part('time', ...breakable(time, /(?<=^\d+:)/)));
    if (until) label.append(part('until', until));
    label.append(part('rest', rest));
    return label;
  }

  /** New entries are drawn anew, also the one on which somebody stands who works by keyboard. */
  private async keepFocus(entries: readonly Entry[]): Promise<void> {
    const focused = (document.activeElement as HTMLElement | null)?.dataset['entry'];
    const id = focused && successorOf(focused, entries);
    if (!id) return;
    // Before, the library hides what it has yet to measure.
    await nextPaint();
    if (document.activeElement !== document.body) return;
    const entry = document.querySelector<HTMLElement>(`[data-entry="${CSS.escape(id)}"]`);
    entry?.focus({ preventScroll: true });
  }

  private paint({ style }: HTMLElement, entry: Entry, isWhole: boolean): void {
    if (!entry.backgroundColor) return;
    if (this.settings.isVisitMode) {
      style.borderColor = entry.textColor ?? '';
      style.boxShadow = `0 0 2px ${style.borderColor}`;
    } else if (isWhole) {
      style.border = `1px solid ${availabilityBorder}`;
    }
  }
}
