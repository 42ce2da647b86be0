/*
 * Checks the pipes and helpers that shape dates, mis-decoded text, markup and addresses for
 * display. Most cases call them directly with a table of inputs; the directive needs a rendered
 * host. The date cases alone depend on the clock, which is frozen around each of them.
 */
import { Component, SecurityContext } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DomSanitizer } from '@angular/platform-browser';
import { CountYearPipe } from './count-year-pipe';
import { SafePipe } from './safe-pipe';
import { ShortDateTimeDirective, shortDateTime } from './short-date-time';
import { trustedUrl } from './trusted-url';
import { UnicodeConvertPipe } from './unicode-convert-pipe';

describe('dates in short', () => {
  // Months count from 0, so today is 10 March 2024, 18:00 local time; the expected hours and ages
  // hold only against it.
  beforeEach(() => vi.useFakeTimers({ now: new Date(2024, 2, 10, 18, 0) }));
  afterEach(() => vi.useRealTimers());

  // '2021-03-10' shares day and month with the frozen today but still shows its day, since the
  // year is compared too.
  it.each([
    [new Date(2024, 2, 10, 15, 5), '03:05 PM'],
    [new Date(2024, 2, 10, 0, 5).getTime(), '12:05 AM'],
    ['2024-03-09 23:59:00', '09 Mar'],
    ['2021-03-10', '10 Mar'],
    [null, ''],
  ])('shortDateTime of %s', (date, expected) => {
    expect(shortDateTime(date)).toBe(expected);
  });

  it('keep the hour of another day for who asks', () => {
    @Component({
      imports: [ShortDateTimeDirective],
      template: `<time [appShortDateTime]="'2024-03-09 23:59:00'"></time>`,
    })
    class Row {}
    const fixture = TestBed.createComponent(Row);
    fixture.detectChanges();
    const time = (fixture.nativeElement as HTMLElement).querySelector('time')!;
    const full = 'Mar 09 2024 11:59 PM';
    expect([time.textContent, time.title, time.ariaLabel]).toEqual(['09 Mar', full, full]);
  });

  // The birthday on 10 March is reached today, which gives 30; one day later it is still 29.
  it.each([
    ['1994-03-10', 30],
    ['1994-03-11', 29],
    ['03/09/2024', 0],
    ['', ''],
    ['unknown', ''],
  ])('countYear of %s', (birth, expected) => {
    expect(new CountYearPipe().transform(birth)).toBe(expected);
  });
});

// The bytes e2 82 ac join to 20ac, the euro sign. An ï before a plain "v" stays, and so does a
// four-byte run, as f0 begins neither pattern.
it.each([
  ['caf\u00c3\u00a9', 'caf\u00e9'],
  ['\u00e2\u0082\u00ac 5', '\u20ac 5'],
  ['na\u00efve', 'na\u00efve'],
  ['\u00f0\u009f\u0098\u0080', '\u00f0\u009f\u0098\u0080'],
])('unicodeConvert of %j', (text, expected) => {
  expect(new UnicodeConvertPipe().transform(text)).toBe(expected);
});

it('shows markup without what could run in it', () => {
  // The pipe injects its sanitizer in a field, so it can't be constructed outside an injection
  // context.
  TestBed.runInInjectionContext(() => {
    const shown = new SafePipe().transform('<b ng-click="show()">a</b><script>b</script>', 'other');
    expect(TestBed.inject(DomSanitizer).sanitize(SecurityContext.HTML, shown)).toBe(
      '<b ng-click="show()">a</b>',
    );
  });
});

it.each([
  ['https://files.test/a.pdf', true],
  ['assets/a.pdf', true],
  ['//files.test/a.pdf', true],
  ['blob:https://app.test/5', true],
  ['data:application/pdf;base64,JVBERi0=', true],
  ['data:text/html,<script>alert(1)</script>', false],
  ['javascript:alert(1)', false],
  [' java\nscript:alert(1)', false],
  ['file:///etc/passwd', false],
  ['https://', false],
  [undefined, false],
])('trustedUrl of %j', (address, isTrusted) => {
  expect(trustedUrl(address)).toBe(isTrusted ? address : 'about:blank');
});
