import { inject } from '@angular/core';
import { Pages } from './pages';

/**
 * Leaves out a call that comes while another one still runs. What a tap opens takes a moment to
 * appear, and many people tap twice. On the next page, or once the user doesn't wait any longer, a tap
 * is a new wish, though the first may never be answered.
 */
export function oneAtATime<Given extends unknown[]>(
  run: (...given: Given) => Promise<void>,
): (...given: Given) => Promise<void> {
  const pages = inject(Pages);
  const running = new WeakMap<object, Promise<void>>();
  return (...given) => {
    const { wait } = pages.current;
    const call = running.get(wait) ?? run(...given).finally(() => running.delete(wait));
    running.set(wait, call);
    return call;
  };
}
