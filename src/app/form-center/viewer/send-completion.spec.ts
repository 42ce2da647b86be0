/*
 * Checks what follows once a filled form has been given a submission id or a send result, with
 * stubs for the services around the class under test. The form is the same throughout, and the
 * chosen status decides whether sending works. The evidence is which stubs were called: the
 * sender, the two ways to show a message and the one that leaves the viewer. A flag in local
 * storage also steers the outcome, so storage is emptied after each test.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { InAppForm } from '../../core/session/in-app-form';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { FormActivities } from '../form-activities';
import { FormSender } from '../sending/form-sender';
import { SendCompletion } from './send-completion';
import { openFormOf } from './viewer-rules';
import { ViewerSession } from './viewer-session';

const { statusFailure, statusSuccess } = AppConstants;

/**
 * The ids differ so that each can be recognised in the request: 509 is the form, 42 the recipient
 * and 61 the associated patient.
 */
const open = openFormOf(
  {
    viewData: {
      form: { id: 509, name: 'Order clarification' },
      facing: 'practitioner',
      recipient: { userid: 42 },
      associatedPatient: { userid: 61 },
      interactionChannel: 'appless',
    },
  },
  { hasApplessModel: true, harbrookFlag: false },
);

/**
 * Makes new stubs at each call, so no count carries over from another test. The status is what the
 * stubbed sender reports back.
 */
function setUp(status: number) {
  const sender = {
    sendFormToRecipients: vi.fn(() => of({ status, send_to: [42], sentId: 7 })),
    formPolling: vi.fn(),
  };
  const [leaveFor, showMessage, showOverForm] = [vi.fn(), vi.fn(), vi.fn()];
  // Gives the same answer whichever setting is asked for.
  const settings = {
    getConfigValue: () => AppConstants.formSendModes.api,
    isEnableConfig: () => true,
  };
  TestBed.configureTestingModule({
    providers: [
      SendCompletion,
      { provide: CommonService, useValue: { showMessage } },
      { provide: FormActivities, useValue: { track: vi.fn() } },
      { provide: FormSender, useValue: sender },
      { provide: InAppForm, useValue: { inAppBrowserExecuteAddOnScript: showOverForm } },
      { provide: OutgoingPush, useValue: {} },
      { provide: TenantSettings, useValue: settings },
      { provide: ViewerSession, useValue: { open: () => open, leaveFor } },
    ],
  });
  const completion = TestBed.inject(SendCompletion);
  return { completion, sender, leaveFor, showMessage, showOverForm };
}

describe('a form that staff have filled for its recipient', () => {
  afterEach(() => localStorage.clear());

  it('is sent by the app only when the stored flag asks for it', async () => {
    const { completion, sender, leaveFor } = setUp(statusSuccess);
    await completion.onSubmissionId(open, 90);
    // Without the flag nothing may be sent, so the single call that is counted below belongs to
    // the second submission.
    expect(sender.sendFormToRecipients).not.toHaveBeenCalled();

    localStorage.setItem('sendrecpResult', '1');
    await completion.onSubmissionId(open, 90);
    expect(sender.sendFormToRecipients).toHaveBeenCalledExactlyOnceWith({
      form_id: 509,
      recipients: [42],
      tagRecipients: '',
      formSubmissionId: 90,
      practitioner: 1,
      practitionerAssociatePatient: [61],
      formSendMode: 'appless',
      applessMode: 1,
    });
    // The 7 comes from the sender's reply, which shows that polling follows the form that was just
    // sent.
    expect(sender.formPolling).toHaveBeenCalledWith(
      expect.objectContaining({ sentId: 7, applessMode: AppConstants.applessDevices }),
    );
    expect(leaveFor).toHaveBeenCalledWith(RoutePaths.pendingForms);
  });

  // Two routes to the same failure: in the first the app sends and the stub reports that it
  // failed, in the second a failed result is handed in directly. Both must end alike.
  it.each<[string, (completion: SendCompletion) => unknown]>([
    ['the app', (completion) => completion.onSubmissionId(open, 90)],
    ['the server', (completion) => completion.onSendResult(open, { status: statusFailure })],
  ])('stays open and says so when %s fails to send it', async (_sender, report) => {
    const { completion, sender, leaveFor, showMessage, showOverForm } = setUp(statusFailure);
    // Without the flag the first route would send nothing and so have no failure to report.
    localStorage.setItem('sendrecpResult', '1');
    await report(completion);
    const message = 'ERROR_MESSAGES.FORM_SENT_FAILED';
    // The failure is reported twice, as a message of the app and as a toast over the form page,
    // which would cover the first.
    expect(showMessage).toHaveBeenCalledWith(message, expect.anything());
    expect(showOverForm).toHaveBeenCalledWith({ message, from: 'toast' });
    expect(sender.formPolling).not.toHaveBeenCalled();
    // The viewer isn't left, so the filled form stays in front of the user.
    expect(leaveFor).not.toHaveBeenCalled();
  });
});
