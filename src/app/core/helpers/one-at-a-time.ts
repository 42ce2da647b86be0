import { inject } from '@angular/core';
import { type Page, Pages } from './pages';

/**
 * Leaves out a call that comes while another one still runs. What a tap opens takes a moment to
 * appear, and many people tap twice. On the next page a tap is a new wish, though the first may never
 * be answered.
 */
export function oneAtATime<Given extends unknown[]>(
  run: (...given: Given) => Promise<void>,
): (...given: Given) => Promise<void> {
  const pages = inject(Pages);
  const running = new WeakMap<Page, Promise<void>>();
  return (...given) => {
    const page = pages.current;
    const call = running.get(page) ?? run(...given).finally(() => running.delete(page));
    running.set(page, call);
    return call;
  };
}
