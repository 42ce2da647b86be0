/*
 * Tests how messages in Spanish are translated on the nurse's page, at the press of a button or by
 * the clinic's settings. The platform stands in for the translation service, and its faults can
 * hold back an answer or refuse it. Settings are switched before the room is opened, while
 * messages that arrive later come through postMessage.
 */
import { postMessage } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { closeMessage } from '../support/alerts';
import { Phone } from '../support/phone';
import { expect, test } from '../support/test';
import { chooseFromMenu } from './action-steps';
import { enterRoom, rowWith } from './room-page';

const { nurse, patient } = demoAccounts;
const inSpanish = (text: string, fromId: number = patient) => ({ fromId, text, language: 'es-MX' });

test('translations stay with their messages while others arrive, and are logged once', async ({
  page,
  platform,
}) => {
  const phone = await Phone.hold(page, 'android');
  const room = addRoom(platform.world, {}, [inSpanish('Hola', nurse), inSpanish('Mi bomba pita')]);
  await enterRoom(page, platform, 'nurse', room);
  const texts = page.locator('app-message-text');
  const translate = page.getByRole('button', { name: 'Translate messages' });
  await expect(texts).toHaveText(['Hola', 'Mi bomba pita']);

  // The request gets through but its answer is held until slow.end(), which leaves time for a
  // third message to slip in. Each text must still land on its own message, and the newcomer must
  // be translated too.
  const slow = platform.faults.hold(ApiEndpoints.messageTranslate);
  await translate.click();
  await expect.poll(() => platform.received(ApiEndpoints.messageTranslate)).toHaveLength(1);
  postMessage(platform, room, inSpanish('Necesito ayuda & 100%'));
  await expect(texts).toHaveCount(3);
  slow.end();
  // "Hola" stays as it is, being the nurse's own message.
  const translated = ['Hola', 'My pump beeps', 'I need help & 100%'];
  await expect(texts).toHaveText(translated);
  await chooseFromMenu(rowWith(page, 'My pump'), 'Copy message');
  await expect.poll(() => phone.asked('Clipboard', 'write')).toEqual([{ string: 'My pump beeps' }]);

  await translate.click();
  await expect(texts).toHaveText(['Hola', 'Mi bomba pita', 'Necesito ayuda & 100%']);
  await translate.click();
  await expect(texts).toHaveText(translated);

  await page.getByRole('button', { name: 'Back' }).click();
  const logged = () =>
    platform.world.translationLogs
      .map((one) => `${one.fromLang}>${one.toLang} ${one.translation}`)
      .sort();
  // Two entries, although the translations were shown twice. They are sorted because the order of
  // logging doesn't matter, and es-MX is logged as es.
  await expect.poll(logged).toEqual(['es>en I need help & 100%', 'es>en My pump beeps']);
});

test('a clinic can have it run by itself, and a failure leaves the texts as written', async ({
  page,
  platform,
}) => {
  // The two settings work apart: without the button, the automatic translation still runs.
  switchOff(platform.world, ConfigKeys.toggleChatTranslation);
  switchOn(platform.world, ConfigKeys.chatAutoTranslate);
  const room = addRoom(platform.world, {}, [inSpanish('Gracias')]);
  await enterRoom(page, platform, 'nurse', room);
  const texts = page.locator('app-message-text');
  await expect(texts).toHaveText(['Thanks']);
  await expect(page.getByRole('button', { name: 'Translate messages' })).toHaveCount(0);

  platform.faults.fail(ApiEndpoints.messageTranslate, 503);
  postMessage(platform, room, inSpanish('Tengo fiebre'));
  await closeMessage(page, "Vorabel can't translate");
  // The failure touches only the new message; the earlier one keeps its translation.
  await expect(texts).toHaveText(['Thanks', 'Tengo fiebre']);
});
