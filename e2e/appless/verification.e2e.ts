/*
 * Tests the check that stands before a link's content: the code, the birth date, the remembered
 * device and the messages for links that lead nowhere. The tests count the codes in the mailbox to
 * tell whether the page asked for a new one, and clear rememberedUntil to make the platform forget
 * a device. loseReply stands for an action that the platform carries out although the page never
 * hears of it. Consent of a relative and unsubscribing are covered here as well, since they also
 * start from a mailed link.
 */
import type { Page } from '@playwright/test';
import { addSignatureRequest } from '../../local-platform/areas/documents/requests';
import { mailCopies } from '../../local-platform/areas/documents/request-links';
import { linkPatientId } from '../../local-platform/areas/links/demo-links';
import { nowInSeconds } from '../../local-platform/world/clock';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { pickDaysOfMonth } from '../support/date-picker';
import { openSignedIn } from '../support/session';
import {
  born,
  codesSent,
  dateField,
  expect,
  linkTo,
  passCheck,
  test,
  typeCode,
} from './link-steps';

async function replaceCode(page: Page): Promise<void> {
  await button(page, 'Send a new code').click();
  // The code may arrive before the page knows that it counts.
  await expect(button(page, 'Send a new code')).toHaveCount(0);
}

test('a link opens nothing before the check, and the check survives slips', async ({
  page,
  platform,
}) => {
  const link = linkTo(platform, RoutePaths.applessURLPathDownload);
  await openSignedIn(page, platform, 'nurse', '/home');
  await page.goto(link);
  await expect(dateField(page)).toBeVisible();
  await expectAccessible(page);
  // The nurse was signed in on this very tab, so her token must be gone from it before the link's
  // owner is verified.
  expect(await page.evaluate(() => sessionStorage.getItem('authToken'))).toBeNull();

  await passCheck(page, platform, '01011950');
  await closeMessage(page, "These details don't match");
  await dateField(page).fill(born);
  // The wrong code must not hit the right one by chance: if the mailed code were 000000, 111111 is
  // typed instead.
  await typeCode(page, () => (codesSent(platform).at(-1) === '000000' ? '111111' : '000000'));
  await button(page, 'Verify').click();
  await expect(page.getByText('This code is wrong')).toBeVisible();
  // The eight digits of born, 07231953, are shown with slashes. They survive a wrong code, so the
  // next passCheck gets an empty date and types the code alone.
  await expect(dateField(page)).toHaveValue('07/23/1953');
  await passCheck(page, platform, '');
  await expect(page.getByText('This code is wrong')).toHaveCount(0);

  const saved = page.waitForEvent('download');
  await page.getByRole('link', { name: 'Download the file' }).click();
  expect((await saved).suggestedFilename()).toBe('Weekly symptom check.pdf');
  await expect(page).toHaveURL(link);
  await expect(page.locator('footer:visible')).toHaveCount(0);
  await expectAccessible(page);
  // The last piece of the link after a dot is the end of its token. It must not turn up in the
  // recorded activities, where others could read and reuse it.
  expect(JSON.stringify(platform.world.activities)).not.toContain(link.split('.').at(-1));

  await page.reload();
  await dateField(page).fill(born);
  await button(page, 'Verify').click();
  await expect(page.getByRole('link', { name: 'Download the file' })).toBeVisible();
  expect(codesSent(platform), 'The device remembers the code').toHaveLength(1);

  // Once the platform has forgotten the device, the birth date is no longer enough and a new code
  // is needed.
  platform.world.rememberedUntil.clear();
  await page.reload();
  await passCheck(page, platform);
  await expect(page.getByRole('link', { name: 'Download the file' })).toBeVisible();
});

test('a signed copy comes by text message, and is opened with the picker and one code field', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // With a mobile number and e-mail opted out, the link as well as the code has to go to the
  // phone; both are the last two entries of the mailbox.
  const patient = Object.assign(world.person(linkPatientId), {
    mobile: '+12125550131',
    optedOutOf: ['email'],
  });
  switchOn(world, ConfigKeys.otpSingleFieldEntry);
  const signed = { status: 'SIGNED', signedOn: nowInSeconds(), recipientId: patient.id } as const;
  mailCopies(
    world,
    addSignatureRequest(world, { ...signed, completedDocumentRecipients: [patient.id] }),
  );
  await page.goto(linkTo(platform, RoutePaths.applessURLPathDownload));
  await expect(page.getByText('We have sent you a code by text message.')).toBeVisible();
  expect(world.mailbox.sent.slice(-2).map(({ to }) => to)).toEqual([
    patient.mobile,
    patient.mobile,
  ]);

  // The typed date, with hyphens, sets month and year, so the picker has just the day to change:
  // from the 1st to the 23rd.
  await dateField(page).fill('07-01-1953');
  await pickDaysOfMonth(button(page, 'Choose from a calendar'), 23);
  await expect(dateField(page)).toHaveValue('07/23/1953');
  // Without its first digit the code has five, and the button must stay disabled until the sixth
  // is there.
  await page.getByLabel('Code (6 digits)').fill(codesSent(platform)[0].slice(1));
  await expect(button(page, 'Verify')).toBeDisabled();
  await page.getByLabel('Code (6 digits)').fill(codesSent(platform)[0]);

  // The refusal comes with HTTP status 200 and status 0 in the body, so the page has to look into
  // the answer to notice it.
  const refusal = platform.faults.fail(ApiEndpoints.documentDownload, 200, { status: 0 });
  await button(page, 'Verify').click();
  await expect(page.getByRole('alert')).toContainText("We couldn't fetch the file.");
  refusal.end();
  await page.reload();
  await dateField(page).fill(born);
  await button(page, 'Verify').click();
  await expect(page.getByRole('link', { name: 'Download the file' })).toHaveAttribute(
    'download',
    /\.pdf$/,
  );
});

test('the countdown goes by the clock, and a failed resend can be repeated', async ({
  page,
  platform,
}) => {
  // The clock must be installed before the page loads, or the page would start its countdown on
  // the real one.
  await page.clock.install();
  await page.goto(linkTo(platform, RoutePaths.applessURLPathDownload));
  await expect(page.getByText(/Valid for 04:\d\d/)).toBeVisible();
  // 301,000 ms are five minutes and one second, just past a countdown that began below 05:00. The
  // time jumps instead of ticking down, so the page has to compare with the clock, not count
  // seconds.
  await page.clock.setFixedTime(Date.now() + 301_000);
  platform.faults.loseReply(ApiEndpoints.identityValidationReSendOtp);
  await button(page, 'Send a new code').click();
  // Any text will do here; what matters is that a failure is reported and the button can be used
  // again.
  await closeMessage(page, /\w/);
  await replaceCode(page);
  // Three codes: the first, the one whose reply was lost, and the repeated one. The newest is the
  // one that passCheck types.
  expect(codesSent(platform)).toHaveLength(3);
  await passCheck(page, platform);
  await expect(page.getByRole('link', { name: 'Download the file' })).toBeVisible();
});

test('a code that a lost answer has used up is replaced at once', async ({ page, platform }) => {
  await page.goto(linkTo(platform, RoutePaths.appLess));
  // The platform accepts the code and uses it up, but the page gets no answer. Typing the same
  // code again could not work, so a new one must be on offer at once, without waiting for the
  // countdown.
  platform.faults.loseReply(ApiEndpoints.loginApi);
  await passCheck(page, platform);
  await replaceCode(page);
  expect(codesSent(platform)).toHaveLength(2);
  // The birth date is still in its field from the first attempt.
  await passCheck(page, platform, '');
  await expect(page).toHaveURL(/appless\/home/);
});

test('a code counts when its reader is back from the mail, and is replaced on request', async ({
  page,
  platform,
}) => {
  const link = linkTo(platform, RoutePaths.applessURLPathDownload);
  const returned = page.getByText('We have already sent you a code.');
  await page.goto(link);
  await expect(dateField(page)).toBeVisible();
  // Leaving for the mailbox and returning loads the page anew. It must remember that a code is on
  // its way and not send a second one.
  await page.goto(platform.world.links.to('mail'));
  await page.goto(link);
  await expect(returned).toBeVisible();
  await expectAccessible(page);
  expect(codesSent(platform)).toHaveLength(1);
  await passCheck(page, platform);
  await expect(page.getByRole('link', { name: 'Download the file' })).toBeVisible();

  platform.world.rememberedUntil.clear();
  await page.reload();
  await expect(dateField(page)).toBeVisible();
  // The first code was used for the check, so it no longer counts as waiting and a second is sent
  // without the notice. The next reload finds that second code unused and shows the notice again.
  await expect(returned).toHaveCount(0);
  await page.reload();
  await expect(returned).toBeVisible();
  const otherTab = await page.context().newPage();
  await otherTab.goto(link);
  await replaceCode(otherTab);
  expect(codesSent(platform)).toHaveLength(3);
  // The code was replaced in the other tab, yet it has to work in this one too: it belongs to the
  // link's owner, not to the tab that asked for it.
  await passCheck(page, platform);
  await expect(page.getByRole('link', { name: 'Download the file' })).toBeVisible();
});

test('links that lead nowhere say why, in the shape of each flow', async ({ page, platform }) => {
  const { world } = platform;
  const claims = (flow: string) => ({ flow, userId: linkPatientId, itemId: 1 });
  // A negative lifetime yields a token that is properly signed but has already expired.
  const expired = (flow: string) => world.linkTokens.sign(claims(flow), -1);
  // The query of a genuine form link serves two purposes: with an x at the end its token is
  // damaged, and unchanged it is a valid token on the path of another flow. Both must be turned
  // away.
  const ofForm = new URL(linkTo(platform, RoutePaths.applessURLPathForm)).search;
  const cases = [
    [`/form-appless-signview${ofForm}x`, 'This link to a form is not valid'],
    [`/managedocument-appless-signview${ofForm}`, 'This link to a document is not valid'],
    [`/appless-download${ofForm}`, 'This link to a file is not valid'],
    [`/appless-download?token=${expired('download')}`, 'This link has expired'],
    [`/appless-visit-view?token=${expired('visit-view')}`, 'This link has expired'],
    [
      `/appLessMessage?notificationMode=sms&token=${expired('message')}`,
      'your messages has expired',
    ],
    ['/appless?id=unknown', 'This link is not valid'],
    [`/appless${ofForm}`, 'open the link in your email'],
  ];
  // The address is passed along as the message, so a failure names the case that caused it.
  for (const [address, text] of cases) {
    await page.goto(address);
    await expect(page.locator('main [role=alert]'), address).toContainText(text);
  }
  await expect(page.locator('app-header')).toBeVisible();
  // The middle part of a token is its claims as base64 JSON, and the letters around it carry
  // nothing. So the isCampaign claim is what makes this page appear without the app's header,
  // unlike the cases above.
  await page.goto(`/form-appless-signview?token=a.${btoa('{"isCampaign": 1 }')}.c`);
  await expect(page.locator('main [role=alert]')).toHaveText('This link is not valid.');
  await expect(page.locator('app-header')).toHaveCount(0);

  world.person(linkPatientId).account = 'discharged';
  await page.goto(linkTo(platform, RoutePaths.applessURLPathMessage));
  await expect(page.locator('main [role=alert]')).toHaveText('User has been discharged');
  // None of these links may cost a code, neither the invalid and expired ones nor that of the
  // discharged patient.
  expect(codesSent(platform)).toEqual([]);
  await expect.poll(() => JSON.stringify(world.activities)).toContain('your messages has expired');
});

test('a relative accepts with the birth date, rejects, or is sent on to enrol', async ({
  page,
  platform,
}) => {
  const request = platform.world.linkRequests[0];
  await page.goto(linkTo(platform, RoutePaths.appLessUserConsent));
  await page.getByLabel('Date of birth').pressSequentially(born);
  // A complete birth date alone does not enable Accept; it has to be verified first.
  await expect(button(page, 'Accept')).toBeDisabled();
  await expectAccessible(page);
  await button(page, 'Verify').click();
  await button(page, 'Accept').click();
  await expect(page.getByText('You are now a contact of this patient.')).toBeVisible();
  expect(platform.world.person(request.contactId).patientIds).toEqual([linkPatientId]);

  // The request is set back to pending so that the same link can be answered a second time.
  // Rejecting needs no birth date.
  request.status = 'pending';
  await page.reload();
  await button(page, 'Reject').click();
  await answerAlert(page, 'Reject');
  await expect(page.getByText('You have rejected the request.')).toBeVisible();
  expect(request.status).toBe('rejected');

  // An accepted request whose contact has no account leads on to choosing a password. The page
  // moves on by itself, so the goto waits just for the commit and not for a load that may be
  // overtaken.
  request.status = 'accepted';
  platform.world.person(request.contactId).account = 'none';
  await page.goto(linkTo(platform, RoutePaths.appLessUserConsent), { waitUntil: 'commit' });
  await expect(page.getByLabel('New password')).toBeVisible();
});

test('unsubscribing works beside an ended session; codes still come', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  await openSignedIn(page, platform, 'nurse', '/home');
  platform.sessions.expire(platform.account('nurse'));
  // The script is blocked a single time, so "Try again" can load it.
  await page.route('**/recaptcha/**', (route) => route.abort(), { times: 1 });
  await page.goto(linkTo(platform, '/unsubscribe'));
  await button(page, 'Try again').click();
  await page.getByLabel('Feedback (optional)').fill('Too many');
  await expect(button(page, 'Submit')).toBeDisabled();
  await page.getByLabel("I'm not a robot").check();
  await expectAccessible(page);
  // The platform carries out the request but the page reports an error. The box has to be ticked
  // again before the second attempt, which must succeed although the patient is already
  // unsubscribed.
  platform.faults.loseReply(ApiEndpoints.unsubscribeNotifications);
  await button(page, 'Submit').click();
  await closeMessage(page, 'Something went wrong. Please try again.');
  await page.getByLabel("I'm not a robot").check();
  await button(page, 'Submit').click();
  await expect(page.getByRole('heading', { name: 'no more notifications' })).toBeVisible();
  expect(platform.received(ApiEndpoints.unsubscribeNotifications)[0].body).toMatchObject({
    feedback: 'Too many',
  });

  // An ordinary notification no longer adds to the mailbox, while opening a link still sends its
  // code, without which the patient could not get in.
  const before = world.mailbox.sent.length;
  world.mailbox.notify(world.person(linkPatientId), 'News', 'News');
  expect(world.mailbox.sent).toHaveLength(before);
  await page.goto(linkTo(platform, RoutePaths.applessURLPathForm));
  await expect.poll(() => codesSent(platform)).toHaveLength(1);
});
