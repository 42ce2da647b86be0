/*
 * Renders a bar of three tabs and checks that keys move only the focus, round both ends, and that
 * a click scrolls the page's content to its top.
 */
import { TestBed } from '@angular/core/testing';
import { SegmentBarComponent, segment } from './segment-bar-component';

async function setUp(chosen: number) {
  const fixture = TestBed.createComponent(SegmentBarComponent);
  const segments = ['a', 'b', 'c'].map((value) => segment(value, value));
  fixture.componentRef.setInput('segments', segments);
  fixture.componentRef.setInput('selectedValue', segments[chosen].value);
  await fixture.whenStable();
  const bar = fixture.nativeElement as HTMLElement;
  return { fixture, bar, tabs: bar.querySelectorAll<HTMLElement>('[role=tab]') };
}

describe('SegmentBarComponent', () => {
  // The numbers are the tab that has the focus and the one that gets it; the second and third rows
  // go round the ends.
  it.each([
    ['ArrowRight', 0, 1],
    ['ArrowRight', 2, 0],
    ['ArrowLeft', 0, 2],
    ['Home', 1, 0],
    ['End', 0, 2],
  ])('%s on tab %i moves the focus to tab %i, and chooses none', async (key, from, to) => {
    const { fixture, tabs } = await setUp(from);
    tabs[from].dispatchEvent(new KeyboardEvent('keydown', { key }));
    await fixture.whenStable();

    expect(document.activeElement).toBe(tabs[to]);
    expect(tabs[from].getAttribute('aria-selected')).toBe('true');
  });

  it('lets a tab open at its beginning, also from a bar among other controls', async () => {
    const { fixture, bar, tabs } = await setUp(0);
    const content = Object.assign(document.createElement('ion-content'), { scrollToTop: vi.fn() });
    const [page, controls] = [document.createElement('div'), document.createElement('div')];
    page.className = 'ion-page';
    // The page takes the bar's place in the document, and the bar returns one level deeper. The
    // content is then no sibling of the bar, and only a search from `.ion-page` down finds it.
    bar.replaceWith(page);
    page.append(controls, content);
    controls.append(bar);

    tabs[1].click();
    await fixture.whenStable();
    expect(content.scrollToTop).toHaveBeenCalledOnce();
  });
});
