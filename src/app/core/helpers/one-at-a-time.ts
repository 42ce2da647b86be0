import { inject } from '@angular/core';
import { Pages } from './pages';

/**
 * Leaves out a call that comes while another one still runs. What a tap opens takes a moment to
 * appear, and many people tap twice. On the next page a tap is a new wish, though the first may never
 * be answered.
 */
export function oneAtATime<Given extends unknown[]>(
  run: (...given: Given) => Promise<void>,
): (...given: Given) => Promise<void> {
  const pages = inject(Pages);
  const running = new WeakMap<object, Promise<void>>();
  return (...given) => {
    const { current } = pages;
    const call = running.get(current) ?? run(...given).finally(() => running.delete(current));
    running.set(current, call);
    return call;
  };
}
