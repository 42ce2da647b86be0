/*
 * Holds a paragraph down with simulated events and counts the long presses reported. Each row
 * fires its second event one millisecond before the default delay of 400 runs out, which shows
 * what calls off a press by mouse and by finger.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { LongPressDirective } from './long-press-directive';

@Component({
  imports: [LongPressDirective],
  template: '<p dirLongPress (longPressed)="presses = presses + 1">Hold</p>',
})
class Host {
  presses = 0;
}

afterEach(() => vi.useRealTimers());

it.each([
  ['mouse', 0, 'nothing', 1],
  ['mouse', 0, 'pointerup', 0],
  ['mouse', 0, 'pointermove', 0],
  ['mouse', 2, 'nothing', 0],
  ['touch', 0, 'pointermove', 1],
  ['touch', 0, 'touchmove', 0],
  ['touch', 0, 'pointercancel', 0],
])('a %s press with button %i, then %s, counts %i', async (pointerType, button, then, presses) => {
  const fixture = TestBed.createComponent(Host);
  await fixture.whenStable();
  const target = (fixture.nativeElement as HTMLElement).querySelector('p')!;
  // Faked after the fixture has settled, so the await above runs on real timers.
  vi.useFakeTimers();
  target.dispatchEvent(Object.assign(new Event('pointerdown'), { pointerType, button }));
  vi.advanceTimersByTime(399);
  // No listener knows 'nothing', so that press runs its full time.
  target.dispatchEvent(new Event(then));
  vi.advanceTimersByTime(1);
  expect(fixture.componentInstance.presses).toBe(presses);
});
