/*
 * Checks the order in which DrawingTurns runs its work, using hosts with a made-up place on the
 * screen, and that a failing or withdrawn page doesn't hold up the others.
 */
import { expect, it, vi } from 'vitest';
import { DrawingTurns } from './drawing-turns';

it('draws pages one at a time, from the middle of the screen outwards', async () => {
  const turns = new DrawingTurns();
  const log: string[] = [];
  const add = (name: string, screensDown: number): AbortController => {
    const host = document.createElement('div');
    const top = screensDown * innerHeight;
    host.getBoundingClientRect = () => new DOMRect(0, top, 100, innerHeight);
    const draw = async () => {
      log.push(name);
      await new Promise((resolve) => setTimeout(resolve));
      log.push('done');
      if (name === 'faulty') throw new Error('No such font');
    };
    const stay = new AbortController();
    turns.add({ host, draw }, stay.signal);
    return stay;
  };
  // Counted in screen heights, the distance compared is twice screensDown: 1.8 here, 2 for 'above'
  // and 0.4 for 'faulty'. 'left again' would come first with 0.2, had it not been withdrawn.
  add('below', 0.9);
  // The browser tells one page after the other.
  await Promise.resolve();
  add('above', -1);
  add('faulty', 0.2);
  add('left again', 0.1).abort();
  await vi.waitFor(() => expect(log).toHaveLength(6));
  add('later', 2);
  await vi.waitFor(() => expect(log).toHaveLength(8));
  expect(log).toEqual(['faulty', 'below', 'above', 'later'].flatMap((name) => [name, 'done']));
});
