import { TestBed } from '@angular/core/testing';
import { EMPTY, type Observable, throwError } from 'rxjs';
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

function setUp(answer: Observable<never>) {
  const common = { showMessage: vi.fn() };
  const ask = vi.fn(async () => true);
  const doPost = vi.fn((_request: { context: { get(token: unknown): unknown } }) => answer);
  TestBed.configureTestingModule({
    providers: [
      { provide: Questions, useValue: { ask } },
      { provide: HttpService, useValue: { doPost } },
      { provide: CommonService, useValue: common },
      { provide: FormActivities, useValue: { track: vi.fn() } },
      { provide: RecipientPickers, useValue: {} },
      { provide: TenantSettings, useValue: { isEnableConfig: () => false } },
    ],
  });
  const close = vi.fn();
  const send = () => {
    const context = {
      texts: { translate: String },
      isUserContactable: () => true,
      showsSite: false,
    };
    const entry = tagEntry({ id: 601 }, context);
    return TestBed.inject(SendFlow).sendFormRecipients({
      form: { id: 5, name: 'Symptoms' },
      chosen: [{ id: entry.id, entry }],
      close,
      clearAll: vi.fn(),
    });
  };
  return { common, ask, doPost, close, send };
}

it('tells the next user nothing of a form whose sender has signed out', async () => {
  // What is still on its way at a sign-out ends without an answer.
  const { common, ask, close, send } = setUp(EMPTY);
  const check = { patient_id: 61, form_id: 5 };
  expect(await TestBed.inject(SendQuestions).checkIntegrationStatus(check)).toBe(false);
  expect(ask).not.toHaveBeenCalled();

  await send();
  expect(ask).toHaveBeenCalledOnce();
  expect([common.showMessage, close].map((spy) => spy.mock.calls)).toEqual([[], []]);
});

it('names the form that was not sent, in place of the general message', async () => {
  const { common, doPost, send } = setUp(throwError(() => 'Error Code: 500,  Message: Down'));
  await send();
  expect(doPost.mock.lastCall![0].context.get(CALLER_SHOWS_FAILURE)).toBe(true);
  expect(common.showMessage.mock.calls).toEqual([
    ['ERROR_MESSAGES.FORM_SENDING_FAILED', { params: { form: 'Symptoms' } }],
  ]);
});
