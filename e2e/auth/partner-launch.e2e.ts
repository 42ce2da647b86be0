/*
 * Tests the way into the app from a partner's system, which opens /login with the system, the
 * patient and the document in the query. `launch` builds such a link, and the user confirms at the
 * partner with "Continue as Ann Lee" before the document or form opens. The two tables list links
 * and server answers that can't work. Each of those must end with a message and a login form that
 * `expectUsableForm` proves by signing in.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { openSignedIn } from '../support/session';
import { signInHere, signOut } from '../support/sign-in';
import { expect, test } from '../support/test';

test('opens a document of the patient for whom the partner has started', async ({
  page,
  platform,
}) => {
  // Somebody else is signed in on this computer, and stays so.
  await openSignedIn(page, platform, 'scheduler');
  // Kept to compare later: the nurse's visit through the partner must leave the scheduler's stored
  // token as it was.
  const ofScheduler = await page.evaluate(() => localStorage.getItem('authToken'));
  await page.goto(partnerOf(platform));
  await page.getByRole('link', { name: 'Send a physician order' }).click();
  await page.getByRole('link', { name: 'Continue as Ann Lee' }).click();
  await expect(page).toHaveURL('/document-center/view-document');
  // The world may hold older requests, so only the newest is looked at.
  expect(platform.world.signatureRequests.at(-1)).toMatchObject({ typeId: 41, patientId: 61 });

  // The first call to this endpoint is skipped. The second one carries the document and the
  // patient.
  const [, signIn] = platform.received(ApiEndpoints.chatWindowWrapperAuthenticateForgerok);
  expect(signIn.body).toMatchObject({
    categoryId: '41',
    type: '1',
    patientMrn: 'NG-61',
    externalId: 'northgate',
    platform: 'web',
  });
  // The design view has no menu to sign out from.
  await page.goto('/home');
  await expect(page.getByRole('button', { name: 'Menu' }).first()).toBeVisible();
  expect(await page.evaluate(() => localStorage.getItem('authToken'))).toBe(ofScheduler);
  // Local storage still holds the scheduler's token, so the latest join is what tells who is at
  // work here: the nurse. It is polled because the event may come after the page is shown.
  const present = () => platform.receivedEvents('joinToApp').at(-1)?.userId;
  await expect.poll(present).toBe(platform.account('nurse').id);

  await signOut(page);
  await expectUsableForm(page, platform);
});

test('opens a form with the patient filled in', async ({ page, platform }) => {
  // The type is in capitals here and written 'Forms' in the tables below. Both spellings have to
  // work.
  await page.goto(launch(platform, { type: 'FORMS', formId: '501' }));
  await page.getByRole('link', { name: 'Continue as Ann Lee' }).click();
  await expect(page).toHaveURL('/form-center/view-forms');
  await expect(page.locator('app-view-forms')).toBeVisible();
  // The form reaches the page through the history entry, so the patient filled in can be read from
  // there.
  const { viewData } = await page.evaluate(() => history.state);
  expect(viewData.form).toMatchObject({ id: '501', patientName: 'Maria Santos', patient_id: 61 });
  await expect(page.getByRole('button', { name: 'Menu' })).toHaveCount(0);
  await expect(page.locator('app-loader')).toBeEmpty();
});

/**
 * The changes are laid over a link that works, so a row differs from it only in the keys it names.
 */
const deadEnds: [what: string, changes: Record<string, string>, message: string][] = [
  ['an unknown system', { clientId: 'other' }, 'We do not work with this system.'],
  ['an unknown patient', { patientMRN: 'NG-1' }, 'We have no patient with this record number.'],
  ['a form out of use', { formId: '502' }, 'This form is no longer in use'],
  ['a partner that refuses', { error: 'access_denied' }, 'Please start there again.'],
  ['a code that nobody here asked for', { code: 'gift', state: 'x' }, 'Please start there again.'],
];
for (const [what, changes, message] of deadEnds) {
  test(`${what} leads to a login form`, async ({ page, platform }) => {
    await page.goto(launch(platform, { type: 'Forms', formId: '501', ...changes }));
    // Only a wrong patient or form is found out after the user has confirmed at the partner. The
    // other rows fail before that link is of use.
    if (changes['patientMRN'] || changes['formId']) {
      await page.getByRole('link', { name: 'Continue as Ann Lee' }).click();
    }
    await expect(page.getByRole('alert')).toContainText(message);
    await expectUsableForm(page, platform);
  });
}

/**
 * Two rows answer with status 200, as a good status alone must not let the launch go on.
 */
const badAnswers: [what: string, status: number, body?: unknown][] = [
  ['a server that fails', 500],
  ['a server that answers with nothing', 200, ''],
  [
    'a partner whose address is a script',
    200,
    { status: 1, data: { harbrook_authorize: 'javascript:void(0)//' } },
  ],
];
for (const [what, status, body] of badAnswers) {
  test(`${what} leads to a login form`, async ({ page, platform }) => {
    platform.faults.fail(ApiEndpoints.chatWindowWrapperAuthenticateForgerok, status, body);
    await page.goto(launch(platform, { type: 'Forms', formId: '501' }));
    await expect(page.getByRole('alert')).toContainText('Please start there again.');
    await expectUsableForm(page, platform);
  });
}

/**
 * A visible form could still be dead, so this signs in through it. The page must already be on its
 * way to /login.
 */
async function expectUsableForm(page: Page, platform: RunningPlatform): Promise<void> {
  await expect(page).toHaveURL('/login');
  await signInHere(page, platform.account('nurse'));
  await expect(page).toHaveURL('/home');
  await expect(page.getByRole('button', { name: 'Menu' }).first()).toBeVisible();
}

function partnerOf({ port }: RunningPlatform): string {
  return `http://partner.localhost:${port}/`;
}

/** The link by which the partner opens the app, which it may write in ways of its own. */
function launch(platform: RunningPlatform, query: Record<string, string>): string {
  const usual = { clientId: 'northgate', patientMRN: 'NG-61', callbackUrl: partnerOf(platform) };
  // The given keys come last and win: `{ patientMRN: 'NG-1' }` replaces 'NG-61' and leaves the
  // rest.
  return `/login?${new URLSearchParams({ ...usual, ...query })}`;
}
