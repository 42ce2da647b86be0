/*
 * Puts the status directive on an image and watches which badges stand beside it as a fake clock
 * moves on. The page's signals feed the directive, open creates the page with a first record, and
 * badges reads the titles after a round of change detection.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { OutOfOfficeInfo } from '../../core/state/user-data';
import { OutOfOfficeStatusDirective } from './out-of-office-status-directive';

const hour = 3_600_000;
/**
 * The table of cases calls this before the clock is faked. Its margins of an hour make the short
 * gap harmless.
 */
const inHours = (count: number) => new Date(Date.now() + count * hour).toISOString();

@Component({
  imports: [OutOfOfficeStatusDirective],
  template: `
    <div>
      <img
        alt=""
        outOfOfficeStatus
        [oooInfo]="info()"
        [returnOnly]="returnOnly()"
        (badgeStatusInfo)="reported.push($event.message)"
      />
    </div>
  `,
})
class AvatarPage {
  readonly info = signal<OutOfOfficeInfo | null>(null);
  readonly returnOnly = signal(false);
  /**
   * Collects what the directive emits, which happens just with returnOnly set.
   */
  readonly reported: (string | undefined)[] = [];
}

describe('OutOfOfficeStatusDirective', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  function open(info: OutOfOfficeInfo | null, returnOnly = false) {
    const fixture = TestBed.createComponent(AvatarPage);
    // Both signals are set before the first change detection, so the directive starts with them.
    fixture.componentInstance.info.set(info);
    fixture.componentInstance.returnOnly.set(returnOnly);
    fixture.detectChanges();
    const badges = () => {
      // A signal set just before reaches the directive's effect here, and a new badge gets its
      // title.
      fixture.detectChanges();
      // A view container inserts behind its own element, so the badge is the image's next sibling.
      const found = fixture.nativeElement.querySelectorAll('img + app-out-of-office-badge');
      return [...found].map((badge: HTMLElement) => badge.title);
    };
    return { fixture, page: fixture.componentInstance, badges };
  }

  it.each<[string, OutOfOfficeInfo, string[]]>([
    [
      'away',
      { isOutOfOffice: true, startDateTime: inHours(-1), endDateTime: inHours(1), message: 'Ski' },
      ['Ski'],
    ],
    ['a word without an absence', { isOutOfOffice: false, message: 'At the lab' }, ['At the lab']],
    ['neither', { isOutOfOffice: false, message: '' }, []],
    ['over', { isOutOfOffice: true, endDatePassed: true }, []],
  ])('marks an avatar: %s', (_case, info, expected) => {
    expect(open(info).badges()).toEqual(expected);
  });

  it('keeps to a period that begins and ends beyond the longest timer', () => {
    // In hours. 30 days are 2,592,000,000 ms, above the limit of 2,147,483,647, so both the wait
    // for the start and the wait for the end take two timers.
    const [start, end] = [24 * 30, 24 * 60];
    const { badges } = open({
      isOutOfOffice: true,
      message: 'Leave',
      startDateTime: inHours(start),
      endDateTime: inHours(end),
    });
    // Stops one millisecond before the start.
    vi.advanceTimersByTime(start * hour - 1);
    expect(badges()).toEqual([]);
    vi.advanceTimersByTime(hour);
    expect(badges()).toEqual(['Leave']);
    // The clock was an hour less a millisecond past the start, so it is now as far past the end.
    vi.advanceTimersByTime((end - start) * hour);
    expect(badges()).toEqual([]);
  });

  it('ends with a period that has only an end', () => {
    const { badges } = open({ isOutOfOffice: true, message: 'Ski', endDateTime: inHours(1) });
    expect(badges()).toEqual(['Ski']);
    // The extra millisecond matters: at the very end the badge still stands.
    vi.advanceTimersByTime(hour + 1);
    expect(badges()).toEqual([]);
  });

  it("lets no earlier record's timer touch the badge of a newer one", () => {
    const { badges, fixture, page } = open({ message: 'Old', endDateTime: inHours(1) });
    page.info.set({ message: 'New', endDateTime: inHours(3) });
    expect(badges()).toEqual(['New']);
    // The old record's timer was due after one hour and would have taken the new badge away by
    // now.
    vi.advanceTimersByTime(2 * hour);
    page.info.set(null);
    // A null record brings no news, so the badge stays.
    expect(badges()).toEqual(['New']);
    // The new record's end is still an hour off, so its timer is pending and must go with the
    // directive.
    fixture.destroy();
    expect(vi.getTimerCount()).toBe(0);
  });

  it('hands the status over instead of drawing it', () => {
    const { badges, page } = open({ isOutOfOffice: true, message: 'Ski' }, true);
    expect(badges()).toEqual([]);
    expect(page.reported).toEqual(['Ski']);
  });
});
