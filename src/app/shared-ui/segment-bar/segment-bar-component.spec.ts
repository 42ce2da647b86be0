import { TestBed } from '@angular/core/testing';
import { SegmentBarComponent, segment } from './segment-bar-component';

describe('SegmentBarComponent', () => {
  it.each([
    ['ArrowRight', 0, 1],
    ['ArrowRight', 2, 0],
    ['ArrowLeft', 0, 2],
    ['Home', 1, 0],
    ['End', 0, 2],
  ])('%s on tab %i moves the focus to tab %i, and chooses none', async (key, from, to) => {
    const fixture = TestBed.createComponent(SegmentBarComponent);
    const segments = ['a', 'b', 'c'].map((value) => segment(value, value));
    fixture.componentRef.setInput('segments', segments);
    fixture.componentRef.setInput('selectedValue', segments[from].value);
    await fixture.whenStable();
    const tabs = (fixture.nativeElement as HTMLElement).querySelectorAll('[role=tab]');

    tabs[from].dispatchEvent(new KeyboardEvent('keydown', { key }));
    await fixture.whenStable();

    expect(document.activeElement).toBe(tabs[to]);
    expect(tabs[from].getAttribute('aria-selected')).toBe('true');
  });
});
