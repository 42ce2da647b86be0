/*
 * Sends a document from upload to delivery once for each row of a table, and checks who hears of
 * it and how. A row sets the rules of the request type, the people chosen and the channel. The
 * test then walks the form, places the signatures in the design view and sends. The mailbox shows
 * who got a link, and the socket event shows which staff are told in the app.
 */
import { addRequestType } from '../../local-platform/areas/documents/request-types';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import type { SignatureRequestType } from '../../src/app/document-center';
import { pageImage } from '../document-signing/document-page';
import { closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { expect, test } from '../support/test';
import { choose, designedRequest, pickFiles, startRequest } from './new-request';

interface Case {
  name: string;
  /**
   * Spread over a type named 'Loan of a pump', so a row lists only the rules that matter to it.
   */
  type: Partial<SignatureRequestType>;
  /** Field, name and search text of each, in the order in which they are chosen. */
  people: [field: string, name: string, search?: string][];
  /** How to send it, as the form says, and what the nurse chooses in its place. */
  channels: string[];
  /**
   * Compared in full and in order, so an extra mail fails as well; an empty list means that nobody
   * is mailed.
   */
  mailed: string[];
  /** Staff who are told in the app. */
  told?: number[];
  said: string;
}

/**
 * In the first row the patient is picked after the recipient, yet only the recipient may be
 * mailed: the order of choosing must not redirect the link.
 */
const cases: Case[] = [
  {
    name: 'a recipient without an account gets a link, though the patient is chosen last',
    type: { allowAssociatePatient: true },
    people: [
      ['recipient', 'Paulo Santos', 'Santos'],
      ['patient', 'Maria Santos', 'Santos'],
    ],
    channels: ['By link (no sign-in)'],
    mailed: ['paulo.santos@mail.test'],
    said: 'The document was sent.',
  },
  {
    name: 'a patient gets a link, and the delegated nurse hears of it in the app',
    type: { allowAssociateRoles: true, associateUserSignatureByRoles: '2' },
    people: [
      ['recipient', 'Maria Santos', 'Santos'],
      ['associate', 'Priya Nair'],
    ],
    channels: ['In the app', 'By link (no sign-in)'],
    mailed: ['maria.santos@mail.test'],
    told: [38],
    said: 'The document was sent.',
  },
  {
    name: "a patient who signs on the nurse's device is sent nothing",
    type: { obtainSignature: true, allowRecipientRoles: false, allowAssociatePatient: true },
    people: [['patient', 'Maria Santos', 'Santos']],
    channels: [],
    mailed: [],
    said: 'Open it, and hand this device to the patient to sign.',
  },
];

for (const { name, type, people, channels, mailed, told, said } of cases) {
  test(name, async ({ page, platform }) => {
    const { world } = platform;
    switchOff(world, ConfigKeys.enableMultiSite);
    // Set before startRequest, like the settings and the type around it, so that the form opens
    // with them.
    platform.account('nurse').siteIds = [7];
    switchOn(world, ConfigKeys.enableApplessModel);
    addRequestType(world, { name: 'Loan of a pump', ...type });
    await startRequest(page, platform, 'Loan of a pump');
    await pickFiles(page, ['pump.pdf']);
    for (const [field, person, search] of people) await choose(page, field, person, search);
    const channel = page.locator('#channel-method');
    // The first channel is what the form preselects. With no channels the expected list is empty,
    // which passes only if no option is checked, as when the patient signs on this device.
    await expect(channel.locator('option:checked')).toHaveText(channels.slice(0, 1));
    for (const way of channels.slice(1)) await channel.selectOption(way);
    await page.locator('#next').click();
    await designedRequest(page, platform);
    await expect(pageImage(page)).toBeVisible();
    await button(page, 'Add signature').click();
    // An associate signs too and needs a field of their own, placed after switching to the second
    // tab; tabs count from zero.
    if (type.allowAssociateRoles) {
      await page.locator('#signer-tab-1').click();
      await button(page, 'Add signature').click();
    }
    await page.locator('#send-document').click();
    await closeMessage(page, said);
    expect(world.mailbox.sent.map(({ to }) => to)).toEqual(mailed);
    const notices = () => platform.receivedEvents(SocketEvents.obtainSignPollingToServer);
    // The event goes out once in every case, even when no staff are to be told.
    await expect.poll(notices).toHaveLength(1);
    // Rows without told expect undefined, so the event must then name no user. Object() lets the
    // property be read from an argument of unknown type.
    expect(Object(notices()[0].args[0]).user).toEqual(told);
  });
}
