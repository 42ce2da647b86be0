/*
 * Checks what SendFlow does when a send ends without an answer, fails, or fails halfway. The setUp
 * function replaces HTTP, the questions and the messages with spies, while the flow and
 * SendQuestions run as they are, so that requests and messages can be counted. Each test gives
 * setUp the answer that the server is to make and then calls send, with one admission for each
 * recipient.
 */
import { TestBed } from '@angular/core/testing';
import { EMPTY, type Observable, of, throwError } from 'rxjs';
import { HttpService } from '../../../core/http/http-service';
import { CALLER_SHOWS_FAILURE } from '../../../core/interceptors/app-http-interceptor';
import { TenantSettings } from '../../../core/state/tenant-settings';
import { CommonService } from '../../../core/ui/common-service';
import { Questions } from '../../../core/ui/questions';
import { RecipientPickers } from '../../../document-center';
import { FormActivities } from '../../form-activities';
import { tagEntry } from './recipient-entries';
import { SendFlow } from './send-flow';
import { SendQuestions } from './send-questions';

function setUp(answer: Observable<unknown>) {
  const common = { showMessage: vi.fn() };
  // Each question is answered with yes, so that the flow gets as far as the request.
  const ask = vi.fn(async () => true);
  const doPost = vi.fn(
    (_request: { payload: object; context: { get(token: unknown): unknown } }) => answer,
  );
  TestBed.configureTestingModule({
    providers: [
      { provide: Questions, useValue: { ask } },
      { provide: HttpService, useValue: { doPost } },
      { provide: CommonService, useValue: common },
      { provide: FormActivities, useValue: { track: vi.fn() } },
      { provide: RecipientPickers, useValue: {} },
      {
        provide: TenantSettings,
        useValue: { isEnableConfig: () => false, isMultiAdmissionsEnabled: true },
      },
    ],
  });
  const close = vi.fn();
  const remove = vi.fn();
  const send = (...admissions: string[]) => {
    const context = {
      texts: { translate: String },
      canGetForm: () => true,
      showsSite: false,
    };
    const entry = tagEntry({ id: 601 }, context);
    // Recipients with the same admission share an id here: 'a' twice gives 'of a' twice. Without
    // arguments the tag itself is the recipient, as 'tag-601' with no admission.
    const chosen = admissions.map((admissionId) => ({
      id: `of ${admissionId}`,
      entry,
      admission: { admissionId },
    }));
    return TestBed.inject(SendFlow).sendFormRecipients({
      form: { id: 5, name: 'Symptoms' },
      chosen: chosen.length ? chosen : [{ id: entry.id, entry }],
      close,
      clearAll: vi.fn(),
      remove,
    });
  };
  return { common, ask, doPost, close, remove, send };
}

it('tells the next user nothing of a form whose sender has signed out', async () => {
  // What is still on its way at a sign-out ends without an answer.
  const { common, ask, close, send } = setUp(EMPTY);
  const check = { patient_id: 61, form_id: 5 };
  expect(await TestBed.inject(SendQuestions).checkIntegrationStatus(check)).toBe(false);
  expect(ask).not.toHaveBeenCalled();

  await send();
  // One confirmation shows that the send did start before it fell silent.
  expect(ask).toHaveBeenCalledOnce();
  expect([common.showMessage, close].map((spy) => spy.mock.calls)).toEqual([[], []]);
});

it('names the form that was not sent, in place of the general message', async () => {
  const { common, doPost, send } = setUp(throwError(() => 'Error Code: 500,  Message: Down'));
  await send();
  // The interceptor doesn't run here, so the test reads the token that leaves the message to the
  // caller.
  expect(doPost.mock.lastCall![0].context.get(CALLER_SHOWS_FAILURE)).toBe(true);
  expect(common.showMessage.mock.calls).toEqual([
    ['ERROR_MESSAGES.FORM_SENDING_FAILED', { params: { form: 'Symptoms' } }],
  ]);
});

it('leaves out of a second try who has got the form, with their own admission', async () => {
  const { common, doPost, close, remove, send } = setUp(throwError(() => 'Error Code: 500'));
  // Answers the first request only; the next one gets the failure from setUp.
  doPost.mockReturnValueOnce(of({ success: 'true' }));
  await send('a', 'b', 'a');
  // Three recipients make two requests, in the order in which the admissions first appear.
  expect(doPost.mock.calls.map(([{ payload }]) => payload)).toMatchObject([
    { recipients: ['of a', 'of a'], admissionId: 'a' },
    { recipients: ['of b'], admissionId: 'b' },
  ]);
  // The recipient 'of b' stays ticked, so another press sends to that one alone.
  expect(remove.mock.calls).toEqual([['of a'], ['of a']]);
  expect(close).not.toHaveBeenCalled();
  expect(common.showMessage.mock.calls.map(([text]) => text)).toEqual([
    'ERROR_MESSAGES.FORM_SENDING_FAILED',
  ]);
});
