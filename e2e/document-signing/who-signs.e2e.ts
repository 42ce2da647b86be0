/*
 * Runs signing requests through a browser against a local platform that the tests can inspect and
 * disturb. A table of request kinds yields one test per kind, in which accounts take turns in the
 * same page: one signs, the request's status and the reported signals are compared, and the same
 * account then looks again. The order of turns matters, because a turn's index serves as the
 * number of signatures already logged. Two further tests cover a sender's open page that follows
 * socket events, and a signer with two tabs.
 */
import { demoTypes } from '../../local-platform/areas/documents/demo-documents';
import type { PlacedField, SignatureRequest } from '../../local-platform/areas/documents/requests';
import type { AccountName } from '../../local-platform/platform';
import { demoAccounts } from '../../local-platform/world/people';
import { ActivityNames } from '../../src/app/core/constants/activity-names';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { anotherPage } from '../chat-room/room-page';
import { closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { forgetTabSession } from '../support/session';
import { expect, test } from '../support/test';
import { expectNoToast } from '../support/toasts';
import {
  boxes,
  confirm,
  openRequest,
  pageImage,
  requestWith,
  sign,
  signingPath,
  withoutSavedSignatures,
} from './document-page';

const { nurse, patient, scheduler } = demoAccounts;
const submitted = 'The signed document has been submitted.';
const passedOn = 'The document has gone on to its next signer.';
const thanks = 'Please hand the device back to the representative.';

interface Turn {
  account: AccountName;
  /** Others sign on this account's device, which then submits. */
  isHandedBack?: boolean;
  /**
   * The request's status after this turn. It also picks the closing message: 'SIGNED' expects the
   * one about submission, any other status the one about the next signer.
   */
  status: string;
  /** What the account reads when it looks again. */
  waiting?: string;
  /** Of an approved document the server tells by itself. */
  isToldByServer?: boolean;
}

interface Kind {
  name: string;
  request: Partial<SignatureRequest>;
  fields: (Partial<PlacedField> & Pick<PlacedField, 'fieldForUser'>)[];
  turns: Turn[];
}

const ofRecipient = { fieldForUser: patient };
const ofStaff = { fieldForUser: scheduler, associateUser: true };
const ofApprover = { fieldForUser: nurse, pendingApproveUser: true };
/**
 * The patient on the device is addressed as 0 instead of by a user id. The first kind sets
 * recipientId to 0 too and names the person in patientId.
 */
const ofPatientOnDevice = { fieldForUser: 0 };

const kinds: Kind[] = [
  {
    name: "a patient on the sender's device",
    request: { typeId: demoTypes.patientOnDevice, recipientId: 0, patientId: patient },
    fields: [ofPatientOnDevice],
    turns: [{ account: 'nurse', isHandedBack: true, status: 'SIGNED' }],
  },
  {
    name: 'a recipient',
    request: { typeId: demoTypes.recipient },
    fields: [ofRecipient],
    turns: [{ account: 'patient', status: 'SIGNED' }],
  },
  {
    name: 'a recipient and an approver',
    request: { typeId: demoTypes.approver },
    fields: [ofRecipient, ofApprover],
    turns: [
      { account: 'patient', status: 'SIGN_APPROVAL', waiting: 'Waiting for Ann Lee to approve.' },
      { account: 'nurse', status: 'SIGNED', isToldByServer: true },
    ],
  },
  {
    name: 'delegated staff and a recipient',
    request: { typeId: demoTypes.delegatedStaffAndRecipient, associateId: scheduler },
    fields: [ofStaff, ofRecipient],
    turns: [
      { account: 'scheduler', status: 'PENDING', waiting: 'Waiting for Maria Santos to sign.' },
      { account: 'patient', status: 'SIGNED' },
    ],
  },
  {
    name: "a patient on the sender's device and a recipient",
    request: { typeId: demoTypes.patientAndRecipient },
    fields: [ofPatientOnDevice, ofRecipient],
    turns: [
      {
        account: 'nurse',
        isHandedBack: true,
        status: 'PENDING',
        waiting: 'Waiting for Maria Santos to sign.',
      },
      { account: 'patient', status: 'SIGNED' },
    ],
  },
];

test.beforeEach(withoutSavedSignatures);

for (const { name, request: fieldsOfRequest, fields, turns } of kinds) {
  test(`${name}: each signs once, and then reads whose turn it is`, async ({ page, platform }) => {
    test.slow();
    const request = requestWith(platform, fieldsOfRequest, fields);
    // Both are functions, so that expect.poll can ask afresh until a report has arrived.
    const logged = () => platform.reported(ActivityNames.signedSignatureRequest);
    const told = () => platform.receivedEvents(SocketEvents.obtainSignPollingToServer);

    for (const [
      turn,
      { account, isHandedBack, isToldByServer, status, waiting },
    ] of turns.entries()) {
      // The turns share one page, so the previous account's session has to go before the next one
      // opens the request.
      await forgetTabSession(page);
      await openRequest(page, platform, account, request);
      await expect(button(page, 'Start')).toBeVisible();
      // An account is offered just its own field: where a request has one for the recipient and
      // one for the approver, the patient sees one box, not two.
      await expect(boxes(page)).toHaveCount(1);
      await sign(page);
      await confirm(page);
      // Confirming on the sender's device doesn't log the signature yet; the submit button does.
      // On turn 0 the log still holds 0 entries here and reaches 1 further down.
      if (isHandedBack) {
        await closeMessage(page, thanks);
        await expect.poll(() => platform.reported(ActivityNames.finishSigning)).toHaveLength(1);
        expect(logged()).toHaveLength(turn);
        await button(page, 'Submit signed document').click();
      }
      await closeMessage(page, status === 'SIGNED' ? submitted : passedOn);
      expect(request.status).toBe(status);
      // A report that is still on its way would be lost with the page.
      await expect.poll(logged).toHaveLength(turn + 1);
      // With an approver, turn 0 brings this count to 1 and turn 1 leaves it there, since the
      // server spreads the news of the approval itself.
      await expect.poll(told).toHaveLength(isToldByServer ? turn : turn + 1);

      // The session is kept this time, so the account that has just signed sees its own request
      // again and must find nothing left to sign.
      await page.goto(signingPath(request));
      await expect(pageImage(page)).toBeVisible();
      if (waiting) await expect(page.getByRole('status')).toContainText([waiting]);
      await expect(button(page, 'Start')).toHaveCount(0);
      await expect(boxes(page)).toHaveCount(0);
    }
  });
}

test("the sender's open page follows the signer", async ({ browser, page, platform }) => {
  const request = requestWith(platform, {}, [ofRecipient]);
  await openRequest(page, platform, 'nurse', request);
  await expect(page.getByRole('status')).toContainText(['Waiting for Maria Santos to sign.']);
  // An event sent before the nurse's socket has joined would not reach her page.
  await platform.sockets.untilJoined(platform.account('nurse'));
  const image = pageImage(page);
  const opened = await image.getAttribute('src');
  const news = { documentId: request.id };
  const outage = platform.faults.fail('signatureRequest', 500);
  platform.sockets.send(platform.account('nurse'), SocketEvents.obtainSignPolling, news);
  // The outage may end only after a request has really met it. Otherwise the first event could
  // succeed, and nothing would show that the page recovers on the second.
  await expect.poll(() => platform.received('signatureRequest').at(-1)?.status).toBe(500);
  outage.end();
  platform.sockets.send(platform.account('nurse'), SocketEvents.obtainSignPolling, news);
  await expect(image).not.toHaveAttribute('src', opened!);
  // She has asked for nothing that could fail.
  await expectNoToast(page);

  // A picture that isn't decoded yet may have no height, and scrolling an area with nothing to
  // scroll would leave it at 0 instead of 50.
  await image.evaluate((picture: HTMLImageElement) => picture.decode());
  const unsigned = await image.getAttribute('src');
  const sheet = page.getByRole('group', { name: 'Pages of the document' });
  await sheet.evaluate((area) => area.scrollTo({ top: 50 }));

  const signerPage = await anotherPage(browser, platform);
  await openRequest(signerPage, platform, 'patient', request);
  await sign(signerPage);
  await confirm(signerPage);
  await expect(page.getByRole('link', { name: 'Download' })).toBeVisible();
  await expect(page.getByText('Waiting for')).toHaveCount(0);
  await expect(image).not.toHaveAttribute('src', unsigned!);
  // The new picture must be laid out before the position is read, or a jump that it causes would
  // go unnoticed.
  await image.evaluate((picture: HTMLImageElement) => picture.decode());
  expect(await sheet.evaluate(({ scrollTop }) => scrollTop)).toBe(50);
});

test('who has signed in another tab is thanked, and finds the way back', async ({
  page,
  platform,
}) => {
  const request = requestWith(platform, {}, [ofRecipient]);
  const other = await page.context().newPage();
  // Both tabs sign before either confirms. A tab opened after the first confirmation would find no
  // field to sign.
  for (const tab of [page, other]) {
    await openRequest(tab, platform, 'patient', request);
    await sign(tab);
  }
  await confirm(page);
  await expect(page).toHaveURL(/pending-documents/);
  await confirm(other);
  // The second confirmation comes too late to count, so this tab stays where it is and shows
  // thanks, while the first one has moved on to the list.
  await expect(other.getByText('Thank you. The document has been submitted.')).toHaveCount(1);
  await expect(button(other, 'Finish')).toHaveCount(0);
  await button(other, 'Back').click();
  await expect(other).toHaveURL(/document-center$/);
});
