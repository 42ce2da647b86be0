/*
 * Checks that unsaved work on a signature request or a signed document is given up only after a
 * question, and that refusing keeps it. Each test brings the page to a state with something to
 * lose, then hands `stay` a list of ways out: the browser's back, Home in the menu and a control
 * on the page itself. `stay` refuses each time, so the next way starts from the same page. The
 * test then agrees to leave once, and checks what is left behind and where it lands.
 */
import type { Page } from '@playwright/test';
import { addRequestType } from '../../local-platform/areas/documents/request-types';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOff } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { pickFiles, startRequest } from '../document-center/new-request';
import { answerAlert } from '../support/alerts';
import { button, leavePage } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { boxes, pageImage, requestWith } from './document-page';

const { patient } = demoAccounts;

/** As a swipe from the edge does, since not every page has the button. */
async function goHomeByMenu(page: Page): Promise<void> {
  await page.locator('ion-menu').evaluate((menu: HTMLIonMenuElement) => menu.open());
  const menu = page.getByRole('navigation', { name: 'Menu' });
  // Waits for the menu to take the focus, so that its own focus move can't come in the middle of
  // the key press on Home.
  await expect(menu).toBeFocused();
  await menu.getByRole('button', { name: 'Home', exact: true }).press('Enter');
}

/** While pages change places, the one that is left still has a button of this name, too. */
const backButton = (page: Page) =>
  button(page.locator('app-design-header, app-signing-header'), 'Back');

async function closeSources(page: Page): Promise<void> {
  await page.locator('ion-action-sheet').getByRole('button', { name: 'Cancel' }).click();
}

/** Takes each way, is asked once, and stays. */
async function stay(page: Page, question: string, ways: (() => Promise<unknown>)[]): Promise<void> {
  // One way after the other, as each needs the page that the last refusal left.
  for (const leave of ways) {
    await leave();
    await expect(page.getByRole('alertdialog')).toContainText(question);
    await answerAlert(page, 'Keep editing');
    // The old alert must be out of the DOM before the next way is tried, or the next check could
    // find it and pass without a new question.
    await expect(page.locator('ion-alert')).toHaveCount(0);
  }
}

test('a request and its fields are given up only after one question', async ({
  page,
  platform,
}) => {
  test.slow();
  switchOff(platform.world, ConfigKeys.enableMultiSite);
  addRequestType(platform.world, { name: 'Memo', allowRecipientRoles: false });
  await startRequest(page, platform, 'Memo');
  await closeSources(page);
  // With no file picked there is nothing to lose: the form closes and the type can be chosen again
  // without an answer.
  await page.locator('#cancel').click();
  await button(page, 'Memo').click();
  await pickFiles(page, ['plan.pdf']);
  await stay(page, "What you haven't saved will be lost.", [
    () => page.goBack(),
    () => goHomeByMenu(page),
    () => page.locator('#cancel').click(),
  ]);

  const file = page.getByRole('listitem').filter({ hasText: 'plan.pdf' });
  await page.locator('#next').click();
  await expect(page.locator('#send-document')).toBeVisible();
  // A design without any field is left without a question. The file list comes back with the file
  // still in it.
  await backButton(page).click();
  await expect(file).toBeVisible();
  await page.locator('#next').click();
  // From here the design holds a field, so the same Back button now has to ask, and with a
  // different question from the form's.
  await button(page, 'Add signature').click();
  await expect(boxes(page)).toHaveCount(1);
  await stay(page, 'Leave without sending this request?', [
    () => page.goBack(),
    () => goHomeByMenu(page),
    () => backButton(page).click(),
  ]);
  await expect(boxes(page)).toHaveCount(1);
  await page.goBack();
  await answerAlert(page, 'Leave without sending');
  // Agreeing gives up the fields but not the request, so the step before still lists the file.
  await expect(file).toBeVisible();
  await page.locator('#next').click();
  await button(page, 'Add signature').click();
  await leavePage(page, () => page.locator('#send-document').click());
  await expect(page).toHaveURL('/document-center/pending-documents');

  // After sending, going back asks nothing and shows the choice of sources again, as a new form
  // does. Cancel then leaves it without a question too.
  await leavePage(page, () => page.goBack());
  await closeSources(page);
  await page.locator('#cancel').click();
  await expect(page).toHaveURL('/document-center/request-signature');
});

test('what a signer has filled in is given up only after one question', async ({
  page,
  platform,
}) => {
  requestWith(platform, { name: 'Consent of May' }, [
    { fieldForUser: patient, paletteType: 'Checkbox' },
  ]);
  await openSignedIn(page, platform, 'patient', '/document-center');
  await page.locator('#pending-documents').click();
  const row = page.getByText('Consent of May');
  await row.click();
  await expect(pageImage(page)).toBeVisible();
  // Opened and left untouched, the document closes without a question.
  await backButton(page).click();
  await row.click();
  const tick = page.getByRole('checkbox');
  await tick.check();
  await stay(page, "What you haven't saved will be lost.", [
    () => page.goBack(),
    () => goHomeByMenu(page),
    () => backButton(page).click(),
  ]);
  await expect(tick).toBeChecked();
  await page.goBack();
  await answerAlert(page, 'Leave without saving');
  // The document has to be gone before the second step back, which should start from the list.
  await expect(pageImage(page)).toHaveCount(0);
  await expect(row).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('/document-center');
});
