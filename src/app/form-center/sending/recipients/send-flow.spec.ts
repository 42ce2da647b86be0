import { TestBed } from '@angular/core/testing';
import { EMPTY } from 'rxjs';
import { HttpService } from '../../../core/http/http-service';
import { TenantSettings } from '../../../core/state/tenant-settings';
import { CommonService } from '../../../core/ui/common-service';
import { Questions } from '../../../core/ui/questions';
import { RecipientPickers } from '../../../document-center';
import { FormActivities } from '../../form-activities';
import { FormSender } from '../form-sender';
import { tagEntry } from './recipient-entries';
import { SendFlow } from './send-flow';
import { SendQuestions } from './send-questions';

it('tells the next user nothing of a form whose sender has signed out', async () => {
  const common = {
    showMessage: vi.fn(),
  };
  const ask = vi.fn(async () => true);
  TestBed.configureTestingModule({
    providers: [
      { provide: Questions, useValue: { ask } },
      // What is still on its way at a sign-out ends without an answer.
      { provide: HttpService, useValue: { doPost: () => EMPTY } },
      { provide: CommonService, useValue: common },
      { provide: FormActivities, useValue: { track: vi.fn() } },
      { provide: FormSender, useValue: { sendFormToRecipients: () => EMPTY } },
      { provide: RecipientPickers, useValue: {} },
      { provide: TenantSettings, useValue: { isEnableConfig: () => false } },
    ],
  });
  const check = { patient_id: 61, form_id: 5 };
  expect(await TestBed.inject(SendQuestions).checkIntegrationStatus(check)).toBe(false);
  expect(ask).not.toHaveBeenCalled();

  const [close, clearAll] = [vi.fn(), vi.fn()];
  const context = { texts: { translate: String }, isUserContactable: () => true, showsSite: false };
  const entry = tagEntry({ id: 601 }, context);
  await TestBed.inject(SendFlow).sendFormRecipients({
    form: { id: 5, name: 'Symptoms' },
    chosen: [{ id: entry.id, entry }],
    close,
    clearAll,
  });
  expect(ask).toHaveBeenCalledOnce();
  expect([common.showMessage, close].map((spy) => spy.mock.calls)).toEqual([[], []]);
});
