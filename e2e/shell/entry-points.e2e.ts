/*
 * Walks through the ways into a page, which are the menu, the tiles on the home page, the action
 * button and a tap on a notification, and checks which page comes up. Tables pair a way in with
 * the element name of the page it must open, and loops work through them in one signed-in session,
 * so a step starts from wherever the last one ended. expectPage is the common check: it reads the
 * router outlet rather than the address. Records and privileges are put into the platform's world
 * before the sign-in.
 */
import type { Page } from '@playwright/test';
import { addForm } from '../../local-platform/areas/forms/entries';
import { addFormDefinition } from '../../local-platform/areas/forms/definitions';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { addVisit } from '../../local-platform/areas/visits/visits';
import { grant } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { Privileges } from '../../src/app/core/constants/privileges';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { signIn } from '../support/sign-in';
import { expect, test } from '../support/test';

/** Also waits until it is the only one: while two pages change places, both show. */
async function expectPage(page: Page, name: string, text = ''): Promise<void> {
  // Reads the pages that the outlet doesn't mark as hidden, as pairs of element name and text.
  // Pages that stay in the outlet behind the current one carry ion-page-hidden and drop out here.
  const shown = () =>
    page
      .locator('ion-router-outlet > .ion-page:not(.ion-page-hidden)')
      .evaluateAll((pages) => pages.map((one) => [one.localName, one.textContent]));
  // The whole list is compared, so a second page that is still on its way out makes the poll ask
  // again, even when the right one is already there.
  await expect.poll(shown).toEqual([[name, expect.stringContaining(text)]]);
}

/**
 * The names are a path through the menu: those before the last open a group, the last opens a
 * page. For Visits and then Calendar it presses Enter twice, and the menu closes after the second.
 */
async function chooseFromMenu(page: Page, names: string[]): Promise<void> {
  const menu = page.getByRole('navigation', { name: 'Menu' });
  await page.getByRole('button', { name: 'Menu' }).click();
  // It takes the focus when it has slid in.
  await expect(menu).toBeFocused();
  // Without exact, Messages would also match Active messages and Archived messages, and Playwright
  // refuses to act on more than one match.
  for (const name of names) await menu.getByRole('button', { name, exact: true }).press('Enter');
  // A caller may go on to click in the page, so the menu has to be out of the way before this
  // returns.
  await expect(menu).toBeHidden();
}

/**
 * Pages kept in the outlet can have an action button of their own, so only a visible one counts.
 */
const actionButton = (page: Page) => page.locator('app-action-button button:visible');

/**
 * Some rows share an element, such as active and archived messages, and only the path tells these
 * apart. Such rows must not be neighbours: expectPage would be content with the page of the row
 * before, even if nothing had opened yet.
 */
const menuEntries: [names: string[], selector: string, path: string][] = [
  [['Messages', 'Active messages'], 'app-messages', '/message-center/messages/active'],
  [
    ['Messages', 'Broadcast message'],
    'app-send-bulk-messages',
    '/message-center/send-bulk-messages/broadcast',
  ],
  [['Messages', 'Archived messages'], 'app-messages', '/message-center/messages/archived'],
  [
    ['Messages', 'Masked message'],
    'app-send-bulk-messages',
    '/message-center/send-bulk-messages/masked',
  ],
  [['People', 'Add people'], 'app-invite', '/user/add'],
  [['Documents'], 'app-documents', '/document-center'],
  [['People', 'Invite people'], 'app-invite', '/user/invite'],
  [['Forms'], 'app-forms', '/form-center'],
  [['Education', 'Education materials'], 'app-materials', '/education-center/materials'],
  [['Visits', 'Calendar'], 'app-visits', '/schedule-center/visits'],
  [['Visits', 'Manage availability'], 'app-manage', '/schedule-center/manage'],
  [['Patients'], 'app-patient-listing', '/patient-activity/listing'],
  [['My profile'], 'app-profile', '/user/profile'],
  [['Help and feedback'], 'app-support', '/support'],
  [['Home'], 'app-home', '/home'],
];

test.describe('menu, tiles and action buttons', () => {
  test.use({ reducedMotion: 'reduce' });

  test('each entry of the menu opens its page', async ({ page, platform }) => {
    // It walks through every area.
    test.slow();
    // Which entries the menu has depends on privileges, so the nurse gets them all before signing
    // in. With fewer, chooseFromMenu would wait for an entry that never comes.
    grant(platform.world, 'nurse', ...Object.values(Privileges));
    await openSignedIn(page, platform, 'nurse');
    for (const [names, selector, path] of menuEntries) {
      await chooseFromMenu(page, names);
      await expectPage(page, selector);
      await expect(page).toHaveURL(path);
    }
  });

  test('each tile opens its center, and its button what staff begin there', async ({
    page,
    platform,
  }) => {
    // The third name is the page that the action button leads to. Where it is left out, the center
    // must show no such button.
    const tiles: [id: string, selector: string, afterButton?: string][] = [
      ['form-center', 'app-forms', 'app-send-forms'],
      ['doc-center', 'app-documents', 'app-request-signature'],
      ['edu-center', 'app-materials'],
      ['schedule-center', 'app-visits'],
    ];
    await openSignedIn(page, platform, 'nurse');
    for (const [id, selector, afterButton] of tiles) {
      await page.locator(`app-home #${id}`).click();
      await expectPage(page, selector);
      if (afterButton) {
        await actionButton(page).click();
        await expectPage(page, afterButton);
      } else {
        await expect(actionButton(page)).toHaveCount(0);
      }
      // The tiles are on the home page alone, and the action button may have led one page further,
      // so each round goes back through the menu.
      await chooseFromMenu(page, ['Home']);
      await expectPage(page, 'app-home');
    }
    // Messages stand outside the loop because their button opens the choice of recipients in a
    // modal over the list. It isn't a page in the outlet, so it is looked for directly instead of
    // through expectPage.
    await page.locator('app-home #message-center').click();
    await expectPage(page, 'app-messages');
    await actionButton(page).click();
    await expect(page.locator('app-choose-recipients')).toBeVisible();
  });

  test("a patient's button starts a chat in every center", async ({ page, platform }) => {
    const centers: [names: string[], selector: string][] = [
      [['Forms'], 'app-forms'],
      [['Documents'], 'app-documents'],
      [['Deliveries'], 'app-delivery'],
      [['Education', 'Education materials'], 'app-materials'],
    ];
    await openSignedIn(page, platform, 'patient');
    for (const [names, selector] of centers) {
      await chooseFromMenu(page, names);
      await expectPage(page, selector);
      await actionButton(page).click();
      await page.locator('app-choose-recipients').getByRole('button', { name: 'Back' }).click();
      // A modal that is still closing would lie over the menu button that the next round needs.
      await expect(page.locator('ion-modal')).toHaveCount(0);
    }
    // Four centers mean four taps and exactly four calls. A tap that starts two chats fails here
    // just as one that starts none.
    expect(platform.received(ApiEndpoints.startNewChat)).toHaveLength(centers.length);
  });
});

test('each kind of notification opens its own record, also over another of its kind', async ({
  page,
  platform,
}) => {
  const { world } = platform;
  // Adds a room with one message from the nurse and returns the link that a notification about it
  // would carry. The text comes back in the table below, where it proves that this very room was
  // opened.
  const chat = (text: string) => {
    const { id } = addRoom(world, {}, [{ fromId: platform.account('nurse').id, text }]);
    return { state: 'group-chat', stateParams: { targetID: String(id) } };
  };
  const visit = (title: string) => {
    const { key } = addVisit(world, { title });
    return { state: 'schedule-center', stateParams: { targetID: key } };
  };
  // Takes deliveries the world already has, instead of adding some. It needs two of them at least,
  // or reading their tickets fails.
  const [first, second] = world.deliveries;
  const delivery = (Ticketnumber: string) => ({
    state: 'delivery-center',
    stateParams: { Ticketnumber, uid: first.patientId },
  });
  addForm(world, { formId: addFormDefinition(world, { name: 'Sleep diary' }).id });
  // Two records of a kind follow each other, so the second tap arrives while a page with the same
  // element is open; only the text shows that its content has changed. The rows without
  // stateParams name no record and expect the page of a whole center. The helpers run while this
  // table is built, so the records exist before the sign-in.
  const taps: [link: object, selector: string, text?: string][] = [
    [visit('Dressing change'), 'app-view', 'Dressing change'],
    [visit('Blood draw'), 'app-view', 'Blood draw'],
    [chat('The pump is on its way'), 'app-chat-page', 'The pump is on its way'],
    [chat('Your results are in'), 'app-chat-page', 'Your results are in'],
    [delivery(first.ticket), 'app-delivery-details', first.ticket],
    [delivery(second.ticket), 'app-delivery-details', second.ticket],
    [{ state: 'forms-center' }, 'app-form-types', 'Sleep diary'],
    [{ state: 'document-center' }, 'app-documents'],
    [{ state: 'group-chat' }, 'app-messages'],
    [{ state: 'delivery-center' }, 'app-delivery'],
    [{ state: 'schedule-center' }, 'app-visits'],
  ];
  const phone = await Phone.hold(page, 'android');
  // The sign-in opens the address alone, without the state that goes with a later tap.
  await phone.tapNotification({ 'user-data': { pushDeepLink: visit('Line check') } });
  // The tap came before anybody was signed in. Its target has to outlast the sign-in, so the visit
  // is expected here and not the home page.
  await signIn(page, platform.account('patient'));
  await expectPage(page, 'app-view', 'Line check');

  // From here on the app is signed in and stays open. There is no way back to the home page
  // between taps, so a tap has to work from whatever page the last one left.
  for (const [pushDeepLink, selector, text] of taps) {
    await phone.tapNotification({ 'user-data': { pushDeepLink } });
    await expectPage(page, selector, text);
  }
});
