/*
 * Checks that a resend whose request errors answers false and leaves `CommonService` alone, so
 * `doResend` puts no message of its own on top.
 */
import { TestBed } from '@angular/core/testing';
import { throwError } from 'rxjs';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { FormSender } from '../sending/form-sender';
import { FormReminder } from './form-reminder';
import type { FormWorklistItem } from './form-worklist-item';

it('adds no message to the toast of a request that failed', async () => {
  // One spy serves both methods, so a call to either breaks the last expectation.
  const tell = vi.fn();
  const sender = { sendFormToRecipients: () => throwError(() => 'Error Code: 500') };
  const common = { showMessage: tell, showToast: tell };
  // Going past the failed answer would throw, as the sender stub has no `notifiedRecipients` and
  // the push stub is empty.
  TestBed.configureTestingModule({
    providers: [
      { provide: CommonService, useValue: common },
      { provide: Questions, useValue: { ask: async () => true } },
      { provide: FormSender, useValue: sender },
      { provide: OutgoingPush, useValue: {} },
    ],
  });
  const row = { formId: 3, formName: 'Symptoms', recipient_id: 5, sentId: 7 } as FormWorklistItem;
  expect(await TestBed.inject(FormReminder).doResend(row)).toBe(false);
  expect(tell).not.toHaveBeenCalled();
});
