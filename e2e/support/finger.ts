import { type Locator, type Page, expect } from '@playwright/test';

// Real touches, so that the browser's own scrolling and gestures are at work.

/** From right to left. */
export async function swipe(target: Locator): Promise<void> {
  const touch = await fingerOn(target);
  await touch('touchStart', 0.8);
  for (const part of [0.7, 0.6, 0.5, 0.4, 0.3]) await touch('touchMove', part);
  await touch('touchEnd');
}

/** From the edge, as on an iPhone. */
export const swipeBack = (page: Page) => pullPageBelow(page, [0.6, 0.7, 0.8]);

/** The same, but the finger goes back to the edge. */
export const breakOffSwipeBack = (page: Page) => pullPageBelow(page, [0.3, 0.2, 0.1]);

async function pullPageBelow(page: Page, end: number[]): Promise<void> {
  const outlet = page.locator('ion-router-outlet');
  const inView = outlet.locator('> .ion-page:not(.ion-page-hidden)');
  const touch = await fingerOn(outlet);
  // A page that is still arriving can't be pulled away.
  await expect(inView).toHaveCount(1);
  await touch('touchStart', 0.02);
  for (const part of [0.1, 0.2, 0.3, 0.4]) await touch('touchMove', part);
  await expect(inView).toHaveCount(2);
  for (const part of end) await touch('touchMove', part);
  await touch('touchEnd');
  await expect(inView).toHaveCount(1);
}

export async function hold(target: Locator, until: () => Promise<void>): Promise<void> {
  const touch = await fingerOn(target);
  await touch('touchStart', 0.5);
  await until();
  await touch('touchEnd');
}

async function fingerOn(target: Locator) {
  // Waits until it stands still. A finger beside it would be lost.
  await target.hover({ trial: true });
  const { x, y, width, height } = (await target.boundingBox())!;
  const session = await target.page().context().newCDPSession(target.page());
  // A gesture is judged by its speed, which must not be that of a busy machine.
  let timestamp = Date.now() / 1000;
  await target.page().evaluate(keepTouchesSteady);
  /** @param part of the target's width */
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', part?: number) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      timestamp: (timestamp += 0.016),
      touchPoints: part === undefined ? [] : [{ x: x + width * part, y: y + height / 2 }],
    });
}

/** Where a test has set the clock, the page would read off each touch when it came to handle it. */
function keepTouchesSteady(): void {
  const times = new WeakMap<object, number>();
  let last = performance.now();
  Object.defineProperty(TouchEvent.prototype, 'timeStamp', {
    configurable: true,
    get(this: TouchEvent) {
      if (!times.has(this)) times.set(this, (last += 16));
      return times.get(this);
    },
  });
}
