/*
 * Holds back the phone's answer about unsent forms and runs `PhoneSession.prepare` on fake timers,
 * to see what happens when the time limit passes first. In the first test `prepare` has returned
 * before the answer arrives, so the message has to come from `remindOfForms`, which runs on behind
 * it. The second test makes sure that a patient's sign-in doesn't even put the question to the
 * store.
 */
import { TestBed } from '@angular/core/testing';
import { SharedService } from '../state/shared-service';
import type { UserData } from '../state/user-data';
import { PersistentService } from '../storage/persistent-service';
import { CommonService } from '../ui/common-service';
import { NavController } from '../ui/nav-controller';
import { PhoneSession } from './phone-session';

const userOf = (userId: number, group = '2') => ({ userId, group }) as unknown as UserData;
const showMessage = vi.fn();
let answer = (_hasForms: boolean) => {};
/**
 * Each call hands its `resolve` to `answer`, so the test decides when the store replies.
 */
const hasUnsentForms = vi.fn(() => new Promise<boolean>((resolve) => (answer = resolve)));

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      { provide: CommonService, useValue: { showMessage } },
      { provide: NavController, useValue: {} },
      {
        provide: PersistentService,
        useValue: { hasUnsentForms, getUnsent: () => new Promise(() => undefined) },
      },
    ],
  });
});
afterEach(() => vi.useRealTimers());

it.each([
  ['their writer', 34, 1],
  ['nobody else', 35, 0],
])('forms that a slow phone finds after the sign-in are told to %s', async (_, userId, times) => {
  const { setRouterLink, userData } = TestBed.inject(SharedService);
  const prepared = TestBed.inject(PhoneSession).prepare(userOf(34));
  await vi.advanceTimersByTimeAsync(5000);
  await prepared;
  // The forms were looked up for user 34. Signing in 35 instead makes the late answer somebody
  // else's, and it is dropped.
  userData.set(userOf(userId));
  answer(true);
  await vi.advanceTimersByTimeAsync(0);
  expect(showMessage).toHaveBeenCalledTimes(times);
  // A late answer leaves the route alone; only one within the limit may choose the start page.
  expect(setRouterLink()).toBe('');
});

it('patients wait for no forms of staff', async () => {
  void TestBed.inject(PhoneSession).prepare(userOf(34, '3'));
  await vi.advanceTimersByTimeAsync(5000);
  expect(hasUnsentForms).not.toHaveBeenCalled();
});
