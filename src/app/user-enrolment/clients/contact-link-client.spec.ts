/*
 * Checks which text the user sees when a contact can't be notified or linked. The HTTP service is
 * replaced by one with a fixed outcome, and `Failures` stays real, so the error that the client
 * shapes is followed up to the `showMessage` call.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { HttpService } from '../../core/http/http-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import type { AlternateContactSaveRequest } from '../enrolment.records';
import { ContactLinkClient } from './contact-link-client';

const general = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
const lost = 'ERROR_MESSAGES.MAY_HAVE_WORKED';

afterEach(() => vi.restoreAllMocks());

// The bodies cover each branch of `failureOf`. The gateway's page and "Offline" are both plain
// strings, and `navigator.onLine` alone decides between them: online the string becomes an empty
// object and gets the general text, offline it is passed on and counts as shown already.
it.each([
  ["the server's reason", true, { status: { message: 'No address' } }, ['No address']],
  ['a general text without a reason', true, { status: {} }, [general]],
  ["a general text for a gateway's page", true, '<h1>Bad gateway</h1>', [general]],
  ['that it may have worked without an answer', true, new TypeError('network error'), [lost]],
  ['nothing more to somebody who was told that they are offline', false, 'Offline', []],
])('a failed notification shows %s', async (_case, isOnline, body, expected) => {
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(isOnline);
  const told: string[] = [];
  const showMessage = (message: string) => told.push(message);
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpService, useValue: { doPost: () => throwError(() => body) } },
      { provide: CommonService, useValue: { showMessage } },
    ],
  });
  const links = TestBed.inject(ContactLinkClient);
  const request = links.sendNotificationEmail({ patientId: 1, recipientId: 2 });
  // A failure that was told resolves to undefined and does not reject.
  expect(await TestBed.inject(Failures).answerOf(request)).toBeUndefined();
  expect(told).toEqual(expected);
});

// Status 0 is not the success code, so the notification is never asked for. With
// `alternateUserExists` the fixed key wins; otherwise the server's own `error` is shown.
it.each([
  [{ status: 0, alternateUserExists: true }, 'MESSAGES.IS_CONTACT_OF_PATIENT'],
  [{ status: 0, error: 'No such branch' }, 'No such branch'],
])('the refusal %j to link a contact says "%s"', async (reply, text) => {
  const showMessage = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: HttpService, useValue: { doPost: () => of(reply) } },
      { provide: CommonService, useValue: { showMessage } },
    ],
  });
  const request = TestBed.inject(ContactLinkClient).createAlternateContact({
    action: 'insertRelation',
  } as AlternateContactSaveRequest);
  expect(await TestBed.inject(Failures).answerOf(request)).toBeUndefined();
  // The empty object matches whatever options come second, while the arrays' lengths still demand
  // a single message.
  expect(showMessage.mock.calls).toMatchObject([[text, {}]]);
});
