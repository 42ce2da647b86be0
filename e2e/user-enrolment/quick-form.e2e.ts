/*
 * Puts four patients in turn through the quick form on one page and checks what it hands back at
 * each closing. The rounds end in different ways: after a refused record number, after a lost
 * reply and a corrected name, after a lost reply and a switch to somebody else, and with a patient
 * who exists already. They build on one another, since the last round enters the patient whom the
 * first one created. The emitted results are compared together at the end, in the order of the
 * rounds.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { expectAccessible } from '../support/accessibility';
import { answerAlert, closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { emitted, expect, openPiece, test } from '../support/gallery';
import { chooseSite, fill, fillPatient, named, submit } from './forms';

test('the quick form closes with a new patient, or with the one who was there', async ({
  page,
  platform,
}) => {
  const create = 'Create patient';
  await openPiece(page, 'invite-patient/for-a-form');
  await button(page, 'Open').click();
  await button(page, create).click();
  await fillPatient(page, 'Zoe Abbott', '03/07/1950', { MRN: 'MR-1061' });
  // Name, birth date and record number are not enough: the form can be sent only once a site is
  // chosen.
  await expect(button(page, create)).toBeDisabled();
  await chooseSite(page, 'Eastgate');
  await expectAccessible(page);
  await button(page, create).click();
  await closeMessage(page, 'The MRN MR-1061 belongs to Maria Santos, born 03/07/1950.');
  await fill(page, { MRN: 'MR-9' });
  await button(page, create).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);

  await button(page, 'Open').click();
  await button(page, create).click();
  await fillPatient(page, 'Una Reid', '04/01/1951');
  await chooseSite(page, 'Eastgate');
  // The record is kept although the page never hears of it, so the next attempt has to find Una
  // Reid instead of making a second person called Una Reed.
  platform.faults.loseReply(ApiEndpoints.saveVirtualUser);
  await button(page, create).click();
  await closeMessage(page, 'may have worked already');
  await fill(page, { "Patient's last name": 'Reed' });
  await submit(page, 'Una Reid, born 04/01/1951, is a patient already', create);
  await expect(page.locator('ion-modal')).toHaveCount(0);
  expect(named(platform, 'Una Reed')).toEqual([]);

  await button(page, 'Open').click();
  await button(page, create).click();
  await fillPatient(page, 'Ola Berg', '05/02/1952');
  await chooseSite(page, 'Eastgate');
  platform.faults.loseReply(ApiEndpoints.saveVirtualUser);
  await button(page, create).click();
  await closeMessage(page, 'may have worked already');
  await fillPatient(page, 'Paula Green', '01/02/1980');
  await button(page, create).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // Array lengths count in toMatchObject, so [{}] stands for exactly one record of that name,
  // whatever is in it.
  expect([named(platform, 'Ola Berg'), named(platform, 'Paula Green')]).toMatchObject([[{}], [{}]]);

  await button(page, 'Open').click();
  await button(page, create).click();
  await button(page, 'Back').click();
  await button(page, create).click();
  await fillPatient(page, 'Zoe Abbott', '03/07/1950');
  await chooseSite(page, 'Eastgate');
  await button(page, create).click();
  await answerAlert(page, 'Cancel');
  await submit(page, 'is a patient already', create);

  // Zoe was entered in the first and the last round, yet there must be one record of her.
  const [{ id: userid }, ...twins] = named(platform, 'Zoe Abbott');
  expect(twins).toEqual([]);
  const [una] = named(platform, 'Una Reid');
  const given = { form: { id: 12 }, facing: 'patient', tagId: '601' };
  const recipient = { userid, displayname: 'Zoe Abbott' };
  const paula = { displayname: 'Paula Green' };
  // Because toEqual is strict about extra keys, the rounds that end with an existing record, Una's
  // and the last, would fail if they carried these details too.
  const createdPatientDetails = expect.objectContaining({ userid, mrn: 'MR-9', siteIds: '9' });
  await expect
    .poll(() => emitted(page))
    .toEqual([
      ['closed', { ...given, recipient: { ...recipient, createdPatientDetails } }],
      ['closed', { ...given, recipient: { userid: String(una.id), displayname: 'Una Reid' } }],
      ['closed', expect.objectContaining({ recipient: expect.objectContaining(paula) })],
      ['closed', { ...given, recipient }],
    ]);
});
