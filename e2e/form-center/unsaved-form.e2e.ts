/*
 * Decides when an open form may be left without a question. A form that has just been opened, or
 * whose last words have been saved, is left through leaveUnasked; typed but unsaved answers have
 * to survive the ways out that expectKept is given. The first test comes from a nurse's worklist
 * and saves drafts; the second comes from a link, where the submission ends the guard, so that no
 * alert may remain.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { linkTo, passCheck, test } from '../appless/link-steps';
import { closeMessage, untilFramesTakeClicks } from '../support/alerts';
import { button } from '../support/controls';
import { expect } from '../support/test';
import { expectKept, leaveUnasked } from '../support/unsaved-input';
import { fillWeeklyCheck, formFrame, openWorklist, tapRow } from './form-page';

test('a form of the worklist is not left unasked with answers that nobody has saved', async ({
  page,
  platform,
}) => {
  const notes = formFrame(page).getByLabel('Notes');
  const open = async () => {
    await tapRow(page, 'Catheter site assessment');
    await expect(notes).toHaveValue(/redness/);
    await untilFramesTakeClicks(page);
  };
  await openWorklist(page, platform, 'nurse', 'draft');
  await open();
  await leaveUnasked(page, 'arrow', '/form-center/draft-forms');

  await open();
  await notes.click();
  await page.keyboard.type('Warm. ');
  await expectKept(page, ['arrow', 'back', 'menu']);
  await expect(notes).toHaveValue(/Warm/);
  // The save is held until slow.end(), so the second word is typed while the first save is still
  // under way. That save's success must not cover words typed after it began, which is why the
  // form has to be kept once more until the next save.
  const slow = platform.faults.hold(ApiEndpoints.embed);
  await button(formFrame(page), 'Save As Draft').click();
  await notes.click();
  await page.keyboard.type('Swollen. ');
  slow.end();
  await closeMessage(page, 'has been saved as a draft.');
  await expectKept(page, ['arrow']);
  const save = button(formFrame(page), 'Save As Draft');
  await save.click();
  await closeMessage(page, 'has been saved as a draft.');
  // The server tells the app sooner than the page.
  await expect(save).toBeEnabled();
  await leaveUnasked(page, 'arrow', '/form-center/draft-forms');
});

test('a form of a link is kept too, until it is submitted', async ({ page, platform }) => {
  await page.goto(linkTo(platform, RoutePaths.applessURLPathForm));
  await passCheck(page, platform);
  await expect(formFrame(page).getByLabel('How do you feel?')).toBeVisible();
  await untilFramesTakeClicks(page);
  await formFrame(page).getByLabel('How do you feel?').click();
  await page.keyboard.type('Dizzy');
  await expectKept(page, ['arrow', 'back']);
  await fillWeeklyCheck(page);
  await expect(page.getByText('Your form has been submitted.').first()).toBeVisible();
  await expect(page.locator('ion-alert')).toHaveCount(0);
});
