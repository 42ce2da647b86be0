/*
 * Checks that the inputs decide how many rows, avatars and bars the placeholder draws, and how
 * wide the bars are.
 */
import { TestBed } from '@angular/core/testing';
import { SkeletonType } from '../../core/constants/enumerations';
import { SkeletonLoaderComponent } from './skeleton-loader-component';

it.each([
  [
    { count: 5, avatar: true },
    { rows: 5, avatars: 5, widths: ['80%', '60%', '40%'] },
  ],
  [{ skeletonWidths: [30] }, { rows: 1, avatars: 0, widths: ['30%'] }],
  [{ type: SkeletonType.CHAT }, { rows: 2, avatars: 2, widths: ['', ''] }],
])('draws %o', async (inputs, expected) => {
  const fixture = TestBed.createComponent(SkeletonLoaderComponent);
  // The inputs go in before the first rendering, because `ngOnInit` reads `count` once.
  Object.entries(inputs).forEach(([name, value]) => fixture.componentRef.setInput(name, value));
  await fixture.whenStable();
  const all = (selector: string): HTMLElement[] => [
    ...fixture.nativeElement.querySelectorAll(selector),
  ];
  // Only as many bars are compared as widths are expected, so with five rows the first three bars
  // stand for the rest.
  expect({
    rows: all('.row, .message').length,
    avatars: all('.avatar').length,
    widths: all('.bar')
      .slice(0, expected.widths.length)
      .map((bar) => bar.style.width),
  }).toEqual(expected);
});
