/*
 * Puts an e-mail and a text message into the local platform's mailbox and checks that the open
 * page lists them without a reload.
 */
import { addVirtualPatient } from '../../local-platform/world/builders';
import { expect, test } from '../support/test';

test('the mailbox shows mail as it is sent, newest first and as text', async ({
  page,
  platform: { world },
}) => {
  world.mailbox.email('ann@mail.test', '<i>Hello</i>', 'Your code is <b>123456</b>.');
  await page.goto(world.links.to('mail'));
  const mails = page.getByRole('article');
  await expect(mails).toHaveText([/ann@mail.test E-mail.*<i>Hello<\/i>.*<b>123456<\/b>/s]);

  // Two parameters, one with a space, show whether the link survives being cut out of the message
  // text and opened.
  const link = world.links.to('partner', '', { a: 1, b: 'x y' });
  const patient = addVirtualPatient(world, { username: '', mobile: '+12125550100' });
  world.mailbox.notify(patient, 'A form', `Please open ${link}.`);
  await expect(mails).toHaveText([/\+12125550100 Text message/, /ann@mail.test/]);

  const opened = page.context().waitForEvent('page');
  await mails.getByRole('link').first().click();
  await expect(await opened).toHaveURL(link);
});
