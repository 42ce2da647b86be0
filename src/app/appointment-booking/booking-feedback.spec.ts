/*
 * Lets a call fail while the browser says it is offline, and checks that a text from the
 * interceptor isn't followed by a second message.
 */
import { TestBed } from '@angular/core/testing';
import { throwError } from 'rxjs';
import { CommonService } from '../core/ui/common-service';
import { BookingFeedback } from './booking-feedback';

afterEach(() => vi.restoreAllMocks());

it.each([
  // The interceptor has shown its text.
  ['refused', 'Internet connection lost!', []],
  ['cut off', undefined, ['ERROR_MESSAGES.SOMETHING_WENT_WRONG']],
])('tells the visitor once of a call that was %s offline', async (_how, error, told) => {
  // A getter on the navigator, which would stay offline if it weren't restored after each case.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const showMessage = vi.fn();
  const preloadOverlays = () => Promise.resolve();
  const common = { preloadOverlays, showMessage };
  // The constructor already calls preloadOverlays, so the stub needs it too.
  TestBed.configureTestingModule({ providers: [{ provide: CommonService, useValue: common }] });
  await TestBed.inject(BookingFeedback).waitFor(throwError(() => error));
  expect(showMessage.mock.calls.map(([text]) => text)).toEqual(told);
});
