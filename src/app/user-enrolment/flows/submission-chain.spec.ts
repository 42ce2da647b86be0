/*
 * Sends invitations through a real SubmissionChain whose EnrolmentClient is replaced by canned
 * replies, and checks what is posted, what the user is told and whether the form is done with.
 * Messages are read at CommonService, so they are checked as they are finally shown. Each test
 * changes one reply and leaves the rest of the chain succeeding.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { HttpService } from '../../core/http/http-service';
import { SocketService } from '../../core/socket/socket-service';
import { CommonService } from '../../core/ui/common-service';
import { EnrolmentClient } from '../clients/enrolment-client';
import type { EnrollReply, ReferralCodesReply } from '../enrolment.records';
import { SubmissionChain } from './submission-chain';
import { invitation } from './testing';

/**
 * The personal code is for staff only, so a patient's invitation falls through to the clinic's
 * 'OURS'.
 */
const codes: ReferralCodesReply = {
  status: { statusMessage: 'success' },
  referralCodes: {
    personalCodes: { staff: { referralCode: 'MINE' } },
    tenantDefault: { patient: { referralCode: 'OURS' } },
  },
};

/**
 * Must run after any overrideProvider call, because TestBed.inject fixes the providers. The enroll
 * stub echoes its record, so the middleware step sees the userInfo that the test put in.
 */
function setUp(referral = codes, statusCode = 0) {
  const client = {
    getReferralCodes: () => of(referral),
    enroll: vi.fn((record: EnrollReply, _code: string) => of(record)),
    prescribe: vi.fn(() =>
      of({ result: [{ status: { statusCode, statusMessage: '<b>No</b>' } }] }),
    ),
    storeSubmission: vi.fn(() => of('')),
  };
  const showMessage = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: EnrolmentClient, useValue: client },
      { provide: ActivityService, useValue: { trackActivity: vi.fn() } },
      { provide: SocketService, useValue: { emitEvent: vi.fn() } },
      {
        provide: CommonService,
        useValue: { showMessage },
      },
    ],
  });
  return { chain: TestBed.inject(SubmissionChain), client, showMessage };
}

// The sign-in mark set by one test would otherwise reach the next.
afterEach(() => localStorage.clear());

it("enrols with the clinic's code for the kind, and names a sign-in at the identity service", async () => {
  const { chain, client } = setUp();
  localStorage.setItem('oktaLogin', '1');
  await chain.sendData(invitation());
  expect(client.enroll.mock.calls).toMatchObject([[{ userInfo: { idmEnabled: true } }, 'OURS']]);
});

it('posts nothing where the clinic has no enrolment', async () => {
  const { chain, client, showMessage } = setUp({ ...codes, status: { statusMessage: 'failed' } });
  expect(await chain.sendData(invitation())).toBe(false);
  expect(client.enroll).not.toHaveBeenCalled();
  expect(showMessage.mock.calls.map(([text]) => text)).toEqual([
    'MESSAGES.TENANT_DETAILS_NOT_CREATED',
  ]);
});

it('reports an invitation that went out, although it could not be stored', async () => {
  const { chain, client, showMessage } = setUp();
  // The chain calls the stub only while sending, so changing its reply after setUp still takes
  // effect.
  client.storeSubmission.mockReturnValue(throwError(() => 'Error Code: 500'));
  expect(await chain.sendData(invitation())).toBe(true);
  expect(showMessage.mock.calls.map(([text]) => text)).toEqual([
    'SUCCESS_MESSAGES.SEND_DATA_SUCCESS_MESSAGE',
  ]);
});

it('still tells of a failed deletion when the web hook fails', async () => {
  const { chain, client, showMessage } = setUp();
  client.prescribe.mockReturnValue(throwError(() => 'Error Code: 500'));
  // The failed web hook leaves no outcome, so the warning is the only message left.
  expect(await chain.sendData(invitation(), { warning: { key: 'Not deleted' } })).toBe(false);
  expect(client.storeSubmission).not.toHaveBeenCalled();
  expect(showMessage.mock.calls.map(([text]) => text)).toEqual(['Not deleted']);
});

it('tells once that a contact could not be asked', async () => {
  const refusal = { success: false, status: { message: 'No address' } };
  // ContactLinkClient is not stubbed, so the refusal is put in below it, at the HTTP layer.
  TestBed.overrideProvider(HttpService, { useValue: { doPost: () => of(refusal) } });
  const { chain, showMessage } = setUp();
  // The two ids must differ: with 2 and 1 the request goes to the contact, with equal ids it would
  // go to the web hook.
  const ofContact = { userType: 'relative', virtualUserId: 2, patients: [{ patientId: 1 }] };
  expect(await chain.sendData(invitation({ caregiverSignup: true }, ofContact))).toBe(false);
  expect(showMessage.mock.calls.map(([text]) => text)).toEqual(['No address']);
});

it("shows the middleware's own words as text", async () => {
  const { chain, showMessage } = setUp(codes, 20);
  expect(await chain.sendData(invitation())).toBe(false);
  expect(showMessage.mock.calls.map(([text]) => text)).toEqual(['&lt;b&gt;No&lt;/b&gt;']);
});
