import { addRequestType } from '../../local-platform/areas/documents/request-types';
import { switchOff, switchOn } from '../../local-platform/world/settings';
import type { SignatureRequestType } from '../../src/app/document-center';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { pageImage } from '../document-signing/document-page';
import { closeMessage } from '../support/alerts';
import { button } from '../support/controls';
import { expect, test } from '../support/test';
import { choose, designedRequest, pickFiles, startRequest } from './new-request';

interface Case {
  name: string;
  type: Partial<SignatureRequestType>;
  /** Field, name and search text of each, in the order in which they are chosen. */
  people: [field: string, name: string, search?: string][];
  /** How to send it, as the form says; nothing where it doesn't ask. */
  channel?: string;
  mailed: string[];
  said: string;
}

const cases: Case[] = [
  {
    name: 'a recipient without an account gets a link, though the patient is chosen last',
    type: { allowAssociatePatient: true },
    people: [
      ['recipient', 'Paulo Santos', 'Santos'],
      ['patient', 'Maria Santos', 'Santos'],
    ],
    channel: 'By link (no sign-in)',
    mailed: ['paulo.santos@mail.test'],
    said: 'The document was sent.',
  },
  {
    name: "a patient who signs on the nurse's device is sent nothing",
    type: { obtainSignature: true, allowRecipientRoles: false, allowAssociatePatient: true },
    people: [['patient', 'Maria Santos', 'Santos']],
    mailed: [],
    said: 'Open it, and hand this device to the patient to sign.',
  },
];

for (const { name, type, people, channel, mailed, said } of cases) {
  test(name, async ({ page, platform }) => {
    const { world } = platform;
    switchOff(world, ConfigKeys.enableMultiSite);
    platform.account('nurse').siteIds = [7];
    switchOn(world, ConfigKeys.enableApplessModel);
    addRequestType(world, { name: 'Loan of a pump', ...type });
    await startRequest(page, platform, 'Loan of a pump');
    await pickFiles(page, ['pump.pdf']);
    for (const [field, person, search] of people) await choose(page, field, person, search);
    const chosen = page.locator('#channel-method option:checked');
    await expect(chosen).toHaveText(channel ? [channel] : []);
    await page.locator('#next').click();
    await designedRequest(page, platform);
    await expect(pageImage(page)).toBeVisible();
    await button(page, 'Add signature').click();
    await page.locator('#send-document').click();
    await closeMessage(page, said);
    expect(world.mailbox.sent.map(({ to }) => to)).toEqual(mailed);
  });
}
