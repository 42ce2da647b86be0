/*
 * Starts calls on two pages by turns and checks which of them reach the work: the first on each
 * page does, a further one only once that has settled.
 */
import { TestBed } from '@angular/core/testing';
import { oneAtATime } from './one-at-a-time';
import { Page, Pages } from './pages';

it('leaves out a second tap, also after a call, but none on the next page', async () => {
  const pages = TestBed.inject(Pages);
  const { current: inbox } = pages;
  const work = vi.fn<(wish: string) => Promise<void>>(() => new Promise(() => undefined));
  const open = TestBed.runInInjectionContext(() => oneAtATime(work));
  const wish = (text: string) => void open(text);

  wish('inbox');
  wish('inbox, second tap');
  pages.enter(new Page(pages));
  wish('home');
  pages.enter(inbox);
  wish('inbox, after the way back');
  expect(work.mock.calls).toEqual([['inbox'], ['home']]);

  // Until here no call settled, so both pages stayed busy. From here each awaited call frees its
  // page for the next one: 2 + 2 = 4.
  work.mockResolvedValue();
  pages.enter(new Page(pages));
  await open('visits');
  await open('visits again');
  expect(work).toHaveBeenCalledTimes(4);
});
