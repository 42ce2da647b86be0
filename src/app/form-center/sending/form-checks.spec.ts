/*
 * Runs checkAllowEditForm through both of its server checks with a faked HTTP service, question
 * dialog and page redirect. Each row gives the two answers and the user's choices, then the
 * redirect and status that must come out. The rows cover forms of other users, empty and failed
 * answers, and questions that are closed without a choice.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { RoutePaths } from '../../core/constants/route-paths';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import type { UserData } from '../../core/state/user-data';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { FormActivities } from '../form-activities';
import { FormChecks } from './form-checks';

/**
 * FROMID is a text while the user id set below is the number 34, so these rows pass only if the
 * check compares both as numbers.
 */
const own = { ALLOWEDIT: '1', FROMID: '34' };
const [noDraft, draft] = [{ nodrafts: true }, { nodrafts: false }];
const { draftForms, pendingForms } = RoutePaths;

it.each([
  // The two answers (none: the request fails), the user's choices, where to, whether it opens
  ["somebody else's pending form", { ...own, FROMID: 35 }, noDraft, [], undefined, true],
  ['an empty first answer', null, noDraft, [], undefined, true],
  ['a pending form, opened', own, noDraft, [true], pendingForms, false],
  ['a pending form and a draft, both passed over', own, draft, [false, false], undefined, true],
  [
    'a pending form, and a call that closes the question',
    own,
    noDraft,
    [undefined],
    undefined,
    false,
  ],
  ['a draft, and a call that closes the question', {}, draft, [undefined], undefined, false],
  ['a draft, opened', {}, draft, [true], draftForms, false],
  ['a failed first check', undefined, noDraft, [], undefined, false],
  ['a failed second check', {}, undefined, [], undefined, false],
])('%s', async (_case, pending, drafts, choices, path, status) => {
  // The table row stays whole because the fake takes choices from this copy; the length of the
  // original is needed for the count at the end.
  const left = [...choices];
  const ask = vi.fn(() => Promise.resolve(left.shift()));
  const redirectToPage = vi.fn<(path: string) => void>();
  const doPost = ({ endpoint }: { endpoint: string }) => {
    const answer = endpoint === ApiEndpoints.checkDraftForm ? drafts : pending;
    // Only undefined stands for a failed request. A null is passed on as an answer, which is what
    // the row with the empty first answer relies on.
    return answer === undefined ? throwError(() => 'Shown by the interceptor') : of(answer);
  };
  const common = { redirectToPage };
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpService, useValue: { doPost } },
      { provide: CommonService, useValue: common },
      { provide: Questions, useValue: { ask } },
      { provide: FormActivities, useValue: { track: vi.fn() } },
    ],
  });
  const shared = TestBed.inject(SharedService);
  shared.userData.set({ userId: 34 } as UserData);

  const check = await TestBed.inject(FormChecks).checkAllowEditForm({ formId: 5 }, {});
  expect(check).toEqual({ status });
  // One question per listed choice: a row with no choices proves that the user was not asked at
  // all.
  expect(ask).toHaveBeenCalledTimes(choices.length);
  // Without a redirect there is no last call, so the path is undefined, as in the rows that expect
  // none.
  expect(redirectToPage.mock.lastCall?.[0]).toBe(path);
});
