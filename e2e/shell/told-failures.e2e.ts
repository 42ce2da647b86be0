/*
 * Follows calls whose answers come late, twice or as failures, and checks what the user is told
 * and what is left alone. Each `Sending` opens a page, starts one call and names it, so that loops
 * can put the same situation to many parts of the app. Faults are set on the platform before
 * sending and ended at a chosen moment, mostly after the user has moved on. The message shown on
 * the page and the toasts are then read to tell apart news that is still wanted from news that
 * isn't.
 */
import type { Page } from '@playwright/test';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { addVisit } from '../../local-platform/areas/visits/visits';
import type { RunningPlatform } from '../../local-platform/start';
import { switchOff } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { choose } from '../chat-room/action-steps';
import { enterRoom } from '../chat-room/room-page';
import {
  confirm,
  openRequest,
  requestWith,
  sign,
  withoutSavedSignatures,
} from '../document-signing/document-page';
import { formRows, rowAction } from '../form-center/lists';
import { addThread, openInbox } from '../message-center/inbox-page';
import { chooseRow } from '../message-center/new-chat-page';
import { answerAlert } from '../support/alerts';
import { button, chooseFromMenu, goOnWithout, leadTo, openMenu } from '../support/controls';
import { openSignedIn } from '../support/session';
import { drawSignature } from '../support/signature';
import { expect, test } from '../support/test';
import { expectNoToast, expectToast } from '../support/toasts';
import { expectKept } from '../support/unsaved-input';
import { edit, openCalendar } from '../visit-editing/visit-page';

/**
 * One action that waits for the platform. `open` prepares the data and signs in, `send` starts the
 * call, and `leave` is there where unsaved input makes the app ask before it lets the user go.
 */
interface Sending {
  open: (page: Page, platform: RunningPlatform) => Promise<unknown>;
  send: (page: Page) => Promise<unknown>;
  /** The call that it waits for. */
  call: string;
  /** Insists on going meanwhile. */
  leave?: (page: Page) => Promise<void>;
}

/**
 * Answers the two things that stand in the way when a form is left during its call: the wait, and
 * then the question about unsaved input.
 */
async function goOn(page: Page): Promise<void> {
  await button(page, 'Go on without waiting').click();
  await answerAlert(page, 'Leave without saving');
}

const support: Sending = {
  open: async (page, platform) => {
    await openSignedIn(page, platform, 'nurse', '/support');
    await page.getByLabel('Subject').fill('Pump video');
    await page.getByLabel('Description').fill('It shows nothing');
  },
  send: (page) => button(page, 'Submit').click(),
  call: ApiEndpoints.notify,
  leave: goOn,
};

const profile: Sending = {
  open: async (page, platform) => {
    await openSignedIn(page, platform, 'nurse', '/user/profile');
    // The stored name must have arrived before the typing, or it could replace what was typed.
    await expect(page.getByLabel('Display name')).toHaveValue(/Ann/);
    await page.getByLabel('Display name').fill('Ann, your nurse');
  },
  send: (page) => button(page, 'Update').click(),
  call: 'updateUser',
  leave: goOn,
};

/**
 * Has no `leave`: it is used in the test of failures, which stays on the page.
 */
const signature: Sending = {
  open: async (page, platform) => {
    // Without saved signatures there is none to pick, and the test signs anew.
    withoutSavedSignatures({ platform });
    const patient = platform.account('patient').id;
    const request = requestWith(platform, { recipientId: patient }, [{ fieldForUser: patient }]);
    await openRequest(page, platform, 'patient', request);
    await sign(page);
  },
  send: confirm,
  call: 'signDocument',
};

const newChat: Sending = {
  open: async (page, platform) => {
    await openSignedIn(page, platform, 'nurse', '/message-center/messages/active');
    const menu = await openMenu(page);
    await button(menu, 'Messages').click();
    await button(menu, 'New message').click();
    await chooseRow(page, 'santos', 'Maria Santos');
    // A second person beside the patient is chosen, still without any call for the room itself;
    // that comes with 'Start chat'.
    await page.locator('app-choose-contacts').getByRole('button', { name: 'Elena' }).click();
  },
  send: (page) => button(page, 'Start chat').click(),
  call: ApiEndpoints.createChatRoom,
};

/**
 * For a patient, asking for a new message is itself the call, since the app first has to learn
 * whom she may write to.
 */
const startOfChat: Sending = {
  open: (page, platform) =>
    openSignedIn(page, platform, 'patient', '/message-center/messages/active'),
  send: async (page) => {
    const menu = await openMenu(page);
    await button(menu, 'Messages').click();
    await button(menu, 'New message').click();
  },
  call: ApiEndpoints.startNewChat,
};

/**
 * Gives each caller a fresh room with one message from the nurse herself, so that the actions on a
 * message have a single one to act on.
 */
const enterOwnRoom = (page: Page, platform: RunningPlatform) => {
  // Changed before the room is entered, so that the page finds the setting as it opens.
  switchOff(platform.world, ConfigKeys.enableApplessVideoChat);
  const text = 'Please restart the pump.';
  const room = addRoom(platform.world, {}, [{ fromId: platform.account('nurse').id, text }]);
  return enterRoom(page, platform, 'nurse', room);
};

const videoCall: Sending = {
  open: enterOwnRoom,
  send: (page) => button(page, 'Start a video call').click(),
  call: 'CreateVidyoRoom',
};

const flag: Sending = {
  open: enterOwnRoom,
  send: async (page) => {
    // By keyboard, which brings it into view by itself.
    await button(page, 'Flag').press('Enter');
    await choose(page, 'High');
  },
  call: ApiEndpoints.flagMessage,
};

const visitHistory: Sending = {
  open: async (page, platform) => {
    // Emptied first, so that 'Dressing' is the one visit that the calendar can open.
    platform.world.visits = [];
    addVisit(platform.world, { title: 'Dressing' });
    await openCalendar(page, platform, 'scheduler');
    await edit(page, 'Dressing');
  },
  send: (page) => button(page, 'View history').click(),
  call: ApiEndpoints.getVisitTrackHistory,
};

const threadTags: Sending = {
  open: async (page, platform) => {
    // With all other rooms gone, the list has one row and 'More' is unambiguous.
    platform.world.rooms = [];
    addThread(platform, platform.account('patient').id, 'Good morning');
    await openInbox(page, platform, 'nurse');
  },
  send: async (page) => {
    await button(page, 'More').press('Enter');
    await choose(page, 'Tags');
  },
  call: ApiEndpoints.getAlltags,
};

const messageInfo: Sending = {
  open: enterOwnRoom,
  send: (page) => button(page, 'Message info').press('Enter'),
  call: ApiEndpoints.deliveryStatusFetch,
};

/**
 * A message that is on its way out stays in the page for a while; leaving it out lets a count of 0
 * mean that it was dismissed.
 */
const message = (page: Page) => page.locator('app-common-message:not(.closing)');

/** Whoever insists on going gives the answer up, and reads so. */
const answers: [string, Sending, RegExp?][] = [
  ['feedback', support, /Help and feedback.*we may have your message already/],
  ['a new chat', newChat],
  ['who may be written to', startOfChat],
  ['a changed profile', profile, /My profile.*this may have worked already/],
  ['a video call', videoCall],
  ['a flag', flag],
  ["a visit's history", visitHistory],
  ["a chat's tags", threadTags],
];
// An entry with a pattern expects one message about the call that was given up; one without
// expects no word at all.
for (const [what, sending, told] of answers) {
  test(`an answer to ${what} that comes late leaves the next page alone`, async ({
    page,
    platform,
  }) => {
    await sending.open(page, platform);
    const held = platform.faults.hold(sending.call);
    await sending.send(page);
    // The call has to have reached the platform before the user leaves, or there would be no late
    // answer to test.
    await expect.poll(() => platform.received(sending.call)).toHaveLength(1);
    // A patient's name isn't hers to change.
    const [path, label] = [profile, startOfChat].includes(sending)
      ? ['/support', 'Subject']
      : ['/user/profile', 'Display name'];
    // The next page is another one than the sender's: feedback goes from '/support' to the
    // profile, and the profile goes to '/support'.
    await leadTo(page, path);
    // Where there is unsaved input, the way is blocked until the user insists; elsewhere the step
    // goes through by itself.
    await sending.leave?.(page);
    await page.getByLabel(label).fill('Typed meanwhile');

    held.end();
    // Shows that the answer is out, so the checks below look at the page after the event and not
    // before it.
    await expect.poll(() => platform.received(sending.call).at(-1)?.status).toBe(200);
    if (told) await expect(message(page)).toContainText(told);
    // The text typed on the next page must still count as unsaved, so a step back has to ask about
    // it; a late answer that reset the form would fail here.
    await expectKept(page, ['back']);
    await expect(page.getByLabel(label)).toHaveValue('Typed meanwhile');
    // The message about the first page remains the only one: the late success adds nothing to it.
    if (told) await expect(message(page)).toHaveCount(1);
    else await expectNoToast(page);
  });
}

test('who has gone on without an answer may begin a message elsewhere', async ({
  page,
  platform,
}) => {
  const { open, send, call } = startOfChat;
  await open(page, platform);
  // Not held by the server: the browser would keep an equal request waiting for that answer.
  await page.route(`**/${call}?*`, () => undefined, { times: 1 });
  // Set up before sending. The route leaves the first request without any answer, and because it
  // applies once, the second request below goes through.
  const isAsked = page.waitForRequest(`**/${call}?*`);
  await send(page);
  await isAsked;
  await leadTo(page, '/support');
  await expect(page.getByLabel('Subject')).toBeVisible();
  // The same action from another page, with the first one never answered: a lasting mark that a
  // call is under way would block it here.
  await send(page);
  await expect(page.locator('app-choose-recipients')).toBeVisible();
});

/**
 * The last entry of each row names the button that closes the window opened by the answer.
 */
const again: [string, Sending, 'Back' | 'Close'][] = [
  [
    'a new chat',
    { ...startOfChat, send: (page) => button(page, 'Start a new chat').click() },
    'Back',
  ],
  ['the list of tags', threadTags, 'Back'],
  ['what is known about a message', messageInfo, 'Close'],
];
// The hold covers both calls, so the answer that was given up and the one that is wanted are
// released together.
for (const [what, { open, send, call }, close] of again) {
  test(`${what}, asked for again, opens once, though both answers come`, async ({
    page,
    platform,
  }) => {
    await open(page, platform);
    const held = platform.faults.hold(call);
    await send(page);
    // Frees the page from the first wait while its call stays held, which makes the second request
    // possible.
    await goOnWithout(page, held);
    await send(page);
    held.end();
    // Both requests must have arrived, or a single window would prove nothing about the second
    // answer.
    await expect.poll(() => platform.received(call)).toHaveLength(2);
    const modal = page.locator('ion-modal');
    // Closing one window has to leave none. Had each answer opened its own, one would still be
    // there for the count below.
    await button(modal.last(), close).click();
    await expect(modal).toHaveCount(0);
  });
}

test('people are told of their invitation, though its sender is elsewhere by then', async ({
  page,
  platform,
}) => {
  await enterOwnRoom(page, platform);
  await button(page, 'Invite').click();
  await page.getByRole('checkbox', { name: 'Ruth Varga' }).check();
  await button(page, 'Done').click();
  const held = platform.faults.hold(ApiEndpoints.inviteUserToChatRoom);
  await answerAlert(page, 'Invite');
  // Leaving is tried only when the invitation is on its way; what follows from its answer is the
  // matter of this test.
  await expect.poll(() => platform.received(ApiEndpoints.inviteUserToChatRoom)).toHaveLength(1);
  await leadTo(page, '/support');
  await expect(page.getByLabel('Subject')).toBeVisible();
  held.end();
  // The push is sent after the answer, when the room's page has been left, so that step must not
  // depend on the page being open.
  await expect.poll(() => platform.received(ApiEndpoints.pushNotification)).toHaveLength(1);
  await expectNoToast(page);
});

// Each row pairs an action with the toast that its success must bring on the second try.
for (const [what, sending, success] of [
  ['feedback', support, 'Thank you.'],
  ['a profile', profile, 'Your profile is saved.'],
  ['a signature', signature, 'The signed document has been submitted.'],
] as const) {
  test(`a failure to send ${what} is told until it is tried again`, async ({ page, platform }) => {
    // Installed before the page opens, so that the app's timers run on a clock that the test can
    // move.
    await page.clock.install();
    await sending.open(page, platform);
    const outage = platform.faults.fail(sending.call, 500);
    await sending.send(page);
    await expect(message(page)).toContainText('Something went wrong');
    // A minute passes at once. A message that took itself away after a time would be gone by now.
    await page.clock.runFor('01:00');
    await expect(message(page)).toHaveCount(1);

    outage.end();
    // The second try is held so that the old message is seen to go when the user sends again, and
    // not first when the success arrives.
    const held = platform.faults.hold(sending.call);
    await sending.send(page);
    await expect(message(page)).toHaveCount(0);
    held.end();
    await expectToast(page, success);
  });
}

test('what nobody has asked for may fail without a word', async ({ page, platform }) => {
  // This failure is never ended, and the user has not caused the call: it belongs to what the room
  // does when it opens.
  platform.faults.fail(ApiEndpoints.updateDeliveryMessage, 500);
  await enterOwnRoom(page, platform);
  await expect
    .poll(() => platform.received(ApiEndpoints.updateDeliveryMessage).at(-1)?.status)
    .toBe(500);
  // Going on to the signature gives a wrong toast time to appear, and shows that the room still
  // works.
  await button(page, 'Sign message').click();
  await expect(page.locator('ion-modal canvas')).toBeVisible();
  await expectNoToast(page);
});

test('what has failed in a chooser is tried again by opening that', async ({ page, platform }) => {
  await enterOwnRoom(page, platform);
  await button(page, 'Sign message').click();
  await drawSignature(page);
  platform.faults.fail(ApiEndpoints.chatSignatureAction, 500);
  await button(page, 'Accept').click();
  await expect(message(page)).toHaveCount(1);
  // The chooser closes although its call failed, so the message has to live on the page
  // underneath.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await button(page, 'Sign message').click();
  // The failure is still in force here and nothing has been sent again: opening the chooser is
  // enough to count as a new try.
  await expect(message(page)).toHaveCount(0);
});

test('a form that was sent again is no failure, though its push fails', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/form-center/pending-forms');
  // Just the push fails; the reminder itself goes through, and its success is what the user is to
  // be told.
  platform.faults.fail(ApiEndpoints.pushNotification, 500);
  await rowAction(formRows(page), 'Remind').click();
  await answerAlert(page, 'Remind');
  await expect
    .poll(() => platform.received(ApiEndpoints.pushNotification).at(-1)?.status)
    .toBe(500);
  await expectToast(page, 'A reminder for Weekly symptom check has been sent.');
  // By the next question, the page has heard of the failure.
  await rowAction(formRows(page), 'Remind').click();
  await expect(page.getByRole('alertdialog')).toBeVisible();
  await expectNoToast(page);
});

test('what has been loaded after all is no failure any more', async ({ page, platform }) => {
  await openSignedIn(page, platform, 'nurse', '/form-center');
  // Waits for the nurse's live connection before cutting it, so that the outage meets a finished
  // sign-in.
  await platform.sockets.untilJoined(platform.account('nurse'));
  platform.goDown();
  // The list is opened during the outage, so its first load has to fail and leave both a notice in
  // the page and a message.
  await page.locator('#pending-forms').click();
  await expect(page.locator('app-load-failure')).toBeVisible();
  await expect(message(page)).toContainText('Something went wrong');
  // Nothing is tapped after this: the rows must load by themselves, and their arrival takes the
  // message away.
  platform.comeBack();
  await expect(formRows(page)).toHaveCount(1);
  await expect(message(page)).toHaveCount(0);
});

test('a failure goes with its page', async ({ page, platform }) => {
  await page.clock.install();
  await profile.open(page, platform);
  platform.faults.fail(profile.call, 500);
  await profile.send(page);
  await expect(message(page)).toHaveCount(1);
  // Far less than the minute that such a message outlasts in the test above, so it is leaving the
  // page that removes it and not time.
  await page.clock.runFor('00:05');
  await chooseFromMenu(page, 'Home');
  // The refused change is still unsaved, which is why the app asks before it goes to the home
  // page.
  await answerAlert(page, 'Leave without saving');
  await expect(page).toHaveURL('/home');
  await expect(message(page)).toHaveCount(0);
});
