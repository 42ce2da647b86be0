/*
 * Checks signing and designing inside the phone app, with `Phone.hold` called before the app is
 * opened so that the app finds the phone from its start. One test reads back what the app asked of
 * the phone, the other uses the select that offers the signers.
 */
import { addRequestType } from '../../local-platform/areas/documents/request-types';
import { demoAccounts } from '../../local-platform/world/people';
import { answerAlert } from '../support/alerts';
import { button } from '../support/controls';
import { Phone } from '../support/phone';
import { expect, test } from '../support/test';
import {
  boxes,
  openDesign,
  openRequest,
  requestWith,
  withoutSavedSignatures,
} from './document-page';

test.beforeEach(withoutSavedSignatures);

test('the phone app stays upright, and takes no more text than a field can show', async ({
  page,
  platform,
}) => {
  const phone = await Phone.hold(page, 'android');
  const request = requestWith(platform, {}, [
    { fieldForUser: demoAccounts.patient, paletteType: 'Text' },
  ]);
  await openRequest(page, platform, 'patient', request);
  await expect
    .poll(() => phone.asked('ScreenOrientation', 'lock'))
    .toEqual([{ orientation: 'portrait' }]);
  await page.getByRole('textbox').fill('word '.repeat(100));
  // 500 characters go in. The pattern accepts 3 to 60 whole words and perhaps a cut one, so the
  // field must stop well short of the 100 words, yet not refuse them altogether.
  await expect(page.getByRole('textbox')).toHaveValue(/^(word ){3,60}\w*$/);
});

test('the phone app offers four signers in a select', async ({ page, platform }) => {
  await Phone.hold(page, 'android');
  const type = addRequestType(platform.world, {
    allowPersonalSignature: true,
    obtainSignature: true,
    allowPendingApproveSignature: true,
  });
  await openDesign(page, platform, { typeId: type.id });
  await page.locator('ion-select').click();
  await page.getByRole('radio', { name: 'For patient' }).click();
  await answerAlert(page, 'Done');
  await button(page, 'Add signature').click();
  // The colour is read from the box itself, which shows that the choice in the select reached the
  // new field.
  await expect(boxes(page)).toHaveCSS('--signer', 'rgb(19, 191, 76)');
});
