/*
 * Holds back the answer with the tags to see whether chooseTags still opens its selection,
 * depending on whether the user has moved to another page meanwhile.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Page, Pages } from '../../core/helpers/pages';
import { HttpService } from '../../core/http/http-service';
import { AdvancedSelect } from '../advanced-select/advanced-select';
import { MessageFilterChooser } from './message-filter-chooser';

it.each([
  ['where the user waits for them', () => undefined, 1],
  ['on no later page', (pages: Pages) => pages.enter(new Page(pages)), 0],
])('offers tags that come late %s', async (_case, goOn, times) => {
  const tags = new Subject<unknown[]>();
  const choose = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpService, useValue: { doGet: () => tags } },
      { provide: AdvancedSelect, useValue: { choose } },
    ],
  });
  const pages = TestBed.inject(Pages);
  const chosen = TestBed.inject(MessageFilterChooser).chooseTags([]);
  // Must come between the call and the answer: chooseTags has noted its page by now and looks at
  // it again once the tags arrive.
  goOn(pages);
  tags.next([]);
  await chosen;
  expect(choose).toHaveBeenCalledTimes(times);
});
