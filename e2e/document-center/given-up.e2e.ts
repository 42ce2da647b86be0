/*
 * Covers a nurse who gives up while a document is being checked or uploaded, by going back, by no
 * longer waiting, or by leaving the page. Each test holds a call on the platform, gives up in the
 * page, and only then lets the call finish. What follows shows that the late answer neither files
 * a document nor moves the nurse elsewhere.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { answerAlert, closeMessage } from '../support/alerts';
import { goOnWithout, leadTo } from '../support/controls';
import { expect, test } from '../support/test';
import { choose, pickFiles, startRequest } from './new-request';

const check = ApiEndpoints.checkDocIntegrationStatus;
const uploads = ApiEndpoints.proofOfDeliveryMultipleUpload;

/** Submits a document that is filed at once, and waits until the server has got the call. */
async function submitFor(page: Page, platform: RunningPlatform, patient: string, call: string) {
  await choose(page, 'patient', patient, patient);
  // The hold is set before the click, or the call could be answered before anyone stops it.
  const held = platform.faults.hold(call);
  await page.locator('#next').click();
  await held.hasArrived;
  return {
    ...held,
    /** Nobody waits for it any more, which the server has to know before it goes on. */
    async answer() {
      // Looked up at each poll, because hanging up and the status are set on the call later.
      const last = () => platform.received(call).at(-1);
      await expect.poll(() => last()?.hasHungUp()).toBe(true);
      held.end();
      await expect.poll(() => last()?.status).toBe(200);
    },
  };
}

test.beforeEach(async ({ page, platform }) => {
  await startRequest(page, platform, 'Insurance card');
  await pickFiles(page, ['front.pdf']);
});

test('Back while a document is checked or sent keeps it out of the wrong chart', async ({
  page,
  platform,
}) => {
  const { signatureRequests } = platform.world;
  const before = signatureRequests.length;

  const checked = await submitFor(page, platform, 'Maria Santos', check);
  await page.goBack();
  // Back only ends the check: the form is still there with its patient.
  await expect(page.locator('#select-patient')).toContainText('Maria Santos');
  await checked.answer();

  const sent = await submitFor(page, platform, 'George Whitlock', uploads);
  await page.goBack();
  await closeMessage(page, /stopped sending “Insurance card - front” – George Whitlock - \d\d\//);
  await sent.answer();
  // The upload was answered with 200, and still no request may remain from it.
  expect(signatureRequests).toHaveLength(before);

  await choose(page, 'patient', 'Maria Santos', 'Santos');
  await page.locator('#next').click();
  await closeMessage(page, 'The document was submitted.');
  // The array must match in length too, so there is exactly one new request, for the patient
  // chosen last.
  expect(signatureRequests.slice(before)).toMatchObject([{ patientId: 61 }]);
});

test('who does not wait until a document has arrived gets the form back', async ({
  page,
  platform,
}) => {
  const checked = await submitFor(page, platform, 'Maria Santos', check);
  await goOnWithout(page, checked);
  // A check that is given up asks for another try, while an upload that is given up is reported as
  // stopped.
  await closeMessage(page, 'Please try again.');
  checked.end();

  const sent = await submitFor(page, platform, 'Maria Santos', uploads);
  await goOnWithout(page, sent);
  await expect(page.locator('#select-patient')).toContainText('Maria Santos');
  await sent.answer();
  await closeMessage(page, 'We stopped sending');
});

test('who is led away while a document is sent is asked first, and not led back', async ({
  page,
  platform,
}) => {
  const sent = await submitFor(page, platform, 'Maria Santos', uploads);
  await leadTo(page, '/message-center');
  await answerAlert(page, 'Leave without saving');
  await expect(page).toHaveURL(/message-center/);
  await sent.answer();
  await closeMessage(page, 'We stopped sending');
  // Checked again after the late answer, which is what could have led her back.
  await expect(page).toHaveURL(/message-center/);
  // Filing is a call of its own, and must not follow an upload that was stopped.
  expect(platform.received('copyToFilingCenterAfterSignature')).toEqual([]);
});
