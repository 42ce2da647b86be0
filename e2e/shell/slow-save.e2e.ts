/*
 * Holds back the platform's answers to see what becomes of a step back, a changed form or a
 * question that meets a slow call. Tables describe how each form is filled and sent and which call
 * it waits for, and loops turn them into tests. The usual course is to hold the call, send, act
 * while the veil is up, and then release the answer. What counts at the end is the page that is
 * shown and what the platform has stored or received.
 */
import type { Page } from '@playwright/test';
import type { RunningPlatform } from '../../local-platform/start';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { enterRoom } from '../chat-room/room-page';
import { addThread, swipeOption } from '../message-center/inbox-page';
import { answerAlert, closeMessage } from '../support/alerts';
import { button, chooseFromMenu, goOnWithout, openTab } from '../support/controls';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';
import { expectToast } from '../support/toasts';
import {
  agreeTo,
  beginNewPatient,
  chooseRole,
  chooseSite,
  chooseSites,
  fill,
  fillPatient,
  submit,
  toggle,
} from '../user-enrolment/forms';
import { fillNewVisit, pickStaff } from '../visit-editing/visit-page';

/**
 * The layer that lies over the app while it waits for an answer; it also carries the hints to a
 * user who presses Back.
 */
const veil = (page: Page) => page.locator('app-loader .veil');
/**
 * Doesn't wait for the app's reaction, so a caller has to look for that itself.
 */
const goBack = (page: Page) => page.evaluate(() => history.back());

/**
 * Waits until the app has undone the step. The browser takes the next Back, pressed sooner than
 * anybody could, for an end of that way, and cancels all that the page is sending.
 */
function goBackInVain(page: Page): Promise<void> {
  return page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        // Two popstate events are awaited in turn: the first comes from the step back itself, the
        // second from the app's return to the page. Resolving at the first would let the next Back
        // come too soon.
        const atOtherPage = () => addEventListener('popstate', () => resolve(), { once: true });
        // Listening starts before the step, or its event could be missed.
        addEventListener('popstate', atOtherPage, { once: true });
        history.back();
      }),
  );
}

/**
 * Ends with a complete form that has not been sent, for the tests that differ in which call they
 * hold afterwards.
 */
async function fillInvitation(page: Page): Promise<void> {
  await chooseFromMenu(page, 'People');
  await button(page, 'Invite people').click();
  await openTab(page, 'Staff');
  await chooseSites(page, 'Eastgate');
  await chooseRole(page, 'Nurse');
  await toggle(page, 'Sign in with the email address').check();
  await fill(page, { 'First name': 'Uma', 'Last name': 'Reed', Email: 'uma@larkfield.test' });
}

/**
 * Returns a list rather than one name, so that a person who was stored twice shows up as a second
 * entry.
 */
function firstNames({ world }: RunningPlatform, family: string): string[] {
  return world.people.filter((one) => one.lastName === family).map(({ firstName }) => firstName);
}

/**
 * Checks the invitations as well as the people, since a second try could leave one person with two
 * invitations. With a single person renamed from Uma, 'Reed' gives ['Typed since'].
 */
function invitedOnce(platform: RunningPlatform, family: string): string[] {
  expect(platform.world.invitations).toHaveLength(1);
  return firstNames(platform, family);
}

/**
 * One form to be saved. The required fields are enough for the tests of Back; the tests of a
 * changed form need `stored`, `typed` and `told` as well, and skip an entry without them.
 */
interface Saving {
  name: string;
  /**
   * The address where the test signs in, and where the user has to be again after a successful
   * save.
   */
  from: string;
  fillIn: (page: Page) => Promise<unknown>;
  send: (page: Page) => Promise<unknown>;
  /** The same for a record that the servers have by now. */
  sendAgain?: (page: Page) => Promise<unknown>;
  /**
   * Names the call to be held or failed: a path, or a method and a path where other methods share
   * that path.
   */
  call: string;
  /** What the servers hold in the end in the field that is changed since. */
  stored?: (platform: RunningPlatform) => unknown[];
  /**
   * The label of the field that is changed after the first try was given up.
   */
  typed?: string;
  /**
   * A part of the toast that reports the second try's success.
   */
  told?: string;
}

/**
 * Picks this test's records out of the other availabilities. The first text is kept as well, so
 * that a leftover gives ['Course', 'Typed since'] and fails, instead of being filtered away.
 */
const isTyped = (text: string) => ['Course', 'Typed since'].includes(text);

const savings: Saving[] = [
  {
    name: 'a profile',
    from: '/home',
    fillIn: async (page: Page) => {
      await chooseFromMenu(page, 'My profile');
      await page.getByLabel('Display name').fill('Ann, your nurse');
    },
    send: (page: Page) => button(page, 'Update').click(),
    call: 'updateUser',
    typed: 'Display name',
    told: 'Your profile is saved.',
    stored: (platform: RunningPlatform) => [platform.account('scheduler').ownDisplayName],
  },
  {
    name: 'a visit',
    from: '/schedule-center/visits',
    fillIn: (page: Page) => fillNewVisit(page, 'Lab check'),
    send: (page: Page) => button(page, 'Save as draft').click(),
    // The next try asks whether another visit is meant: `visit-editing/create-visit.e2e.ts`.
    call: `POST ${ApiEndpoints.manageVisit}`,
  },
  {
    name: 'an availability',
    from: '/schedule-center/manage',
    fillIn: async (page: Page) => {
      await button(page, 'Add availability').click();
      await page.getByLabel('Availability type').selectOption('Unavailable');
      await page.getByLabel('Reason').fill('Course');
    },
    send: (page: Page) => button(page, 'Save').click(),
    call: 'POST availability',
    typed: 'Reason',
    told: 'The availability is saved.',
    stored: ({ world }) => world.availability.map(({ reason }) => reason).filter(isTyped),
  },
  {
    name: 'an invitation',
    from: '/home',
    fillIn: fillInvitation,
    send: (page: Page) => submit(page, 'This staff will be invited'),
    // Two questions follow here. The platform has the person and the invitation from the first
    // try, so the app asks about the new first name and then says that she was invited already.
    sendAgain: async (page) => {
      await submit(page, 'Uma Reed becomes Typed since Reed');
      await agreeTo(page, 'Uma Reed was invited already');
    },
    call: ApiEndpoints.prescribe,
    typed: 'First name',
    told: 'The staff was updated.',
    stored: (platform) => invitedOnce(platform, 'Reed'),
  },
];

for (const { name, from, fillIn, send, call } of savings) {
  test(`Back while ${name} is being saved waits for the answer`, async ({ page, platform }) => {
    // Runs one round of sending, stepping back twice and letting the answer come. The form is
    // filled just once for both rounds, so the second can succeed only if the refusal has left the
    // entries in place.
    const sendAndGoBack = async (isRefused: boolean) => {
      // The hold is set before sending, and in the refused round the failure with it, so that the
      // answer is late and a 500 too.
      const slow = platform.faults.hold(call);
      const outage = isRefused ? platform.faults.fail(call, 500) : undefined;
      await send(page);
      await expect(veil(page)).toBeVisible();
      await goBackInVain(page);
      // Once more, because nothing seems to happen.
      await goBackInVain(page);
      await expect(veil(page)).toContainText('What you have sent may still arrive.');
      // Waiting is explained on the veil; no question about unsaved input may come up while the
      // outcome is open.
      await expect(page.locator('ion-alert')).toHaveCount(0);
      slow.end();
      await expect(veil(page)).toHaveCount(0);
      // The outage ends after the veil has gone, which shows that the refusal has reached the
      // page. Ended sooner, it might no longer apply to the held call.
      outage?.end();
    };
    await openSignedIn(page, platform, 'scheduler', from);
    await fillIn(page);
    // Read after the filling, because several forms are reached by further steps from the address
    // where the test began.
    const address = page.url();
    // The refusal comes first, as a success would leave the form and there would be nothing to
    // send again.
    await sendAndGoBack(true);
    await expect(page).toHaveURL(address);
    await sendAndGoBack(false);
    await expect(page).toHaveURL(from);
    await expect(page.locator('ion-alert')).toHaveCount(0);
  });
}

/**
 * Forms about people, kept apart because they join in the tests of a changed form but not in the
 * loop above.
 */
const people: Saving[] = [
  {
    name: "a colleague's record",
    from: '/home',
    fillIn: fillInvitation,
    send: (page: Page) => submit(page, 'This staff will be invited'),
    // Here the call given up is the one that saves the person. The second question is therefore
    // the usual one about inviting, not the remark that she was invited already.
    sendAgain: async (page) => {
      await submit(page, 'Uma Reed becomes Typed since Reed');
      await agreeTo(page, 'This staff will be invited');
    },
    call: ApiEndpoints.saveVirtualUser,
    typed: 'First name',
    told: 'was invited',
    stored: (platform) => invitedOnce(platform, 'Reed'),
  },
  {
    name: 'a patient',
    from: '/user/add/search-patients/santos',
    fillIn: async (page: Page) => {
      await button(page, /Maria Santos/).click();
      await button(page, 'Edit Patient').click();
      // Changes another field than the one typed later, so the first try has something to save
      // while the first name is still the old one.
      await fill(page, { "Patient's ZIP code": '10001' });
    },
    send: (page: Page) => submit(page, 'will be saved', 'Save patient details'),
    call: ApiEndpoints.saveVirtualUser,
    typed: "Patient's first name",
    told: 'The patient was updated.',
    // Maria Santos is person 61. Looking her up by number finds her under the new first name too.
    stored: ({ world }) => [world.person(61).firstName],
  },
  {
    name: 'a new patient',
    from: '/user/add',
    fillIn: async (page: Page) => {
      await button(page, 'Add patient').click();
      await chooseSite(page, 'Harbour Street');
      await fillPatient(page, 'Zoe Abbott', '03/07/1950', { "Patient's email": 'zoe@mail.test' });
    },
    send: (page: Page) => submit(page, 'Zoe Abbott', 'Save patient details'),
    call: ApiEndpoints.saveVirtualUser,
    // By then the first try has added the patient, so the app asks about a change of name although
    // the form was opened to add somebody.
    sendAgain: async (page) => {
      await submit(page, 'Zoe Abbott (03/07/1950) becomes Typed since', 'Save patient details');
      await agreeTo(page, 'will be added');
    },
    typed: "Patient's first name",
    told: 'The patient was added.',
    // A second record would give two names, such as ['Zoe', 'Typed since'].
    stored: (platform) => firstNames(platform, 'Abbott'),
  },
  {
    name: "a patient's invitation",
    from: '/user/invite',
    fillIn: (page: Page) =>
      beginNewPatient(page, 'Zoe Abbott', '03/07/1950', { "Patient's email": 'zoe@mail.test' }),
    send: (page: Page) => submit(page, 'This patient will be invited'),
    sendAgain: async (page) => {
      await submit(page, 'Zoe Abbott (03/07/1950) becomes Typed since');
      await agreeTo(page, 'This patient will be invited');
    },
    call: ApiEndpoints.saveVirtualUser,
    typed: "Patient's first name",
    told: 'was invited',
    stored: (platform) => invitedOnce(platform, 'Abbott'),
  },
  {
    name: 'a new contact',
    from: '/user/add/search-patients/nora',
    fillIn: async (page: Page) => {
      await button(page, /Nora Whitaker/).click();
      await button(page, 'Edit Patient').click();
      // The patient is saved once before the contact is begun, while no call is held yet.
      await submit(page, 'will be saved', 'Save patient details');
      await button(page, 'Add alternate contact').click();
      await answerAlert(page, 'Add alternate contact');
      await fill(page, { "Contact's first name": 'Ivy', "Contact's last name": 'Abbott' });
      await fill(page, { "Contact's email": 'ivy@mail.test' });
    },
    send: (page: Page) => submit(page, 'will be saved'),
    sendAgain: async (page) => {
      await submit(page, 'Ivy Abbott becomes Typed since Abbott');
      await agreeTo(page, 'will be saved');
    },
    call: ApiEndpoints.createAlternateContact,
    typed: "Contact's first name",
    told: 'was updated',
    stored: (platform) => firstNames(platform, 'Abbott'),
  },
];

for (const one of [...savings, ...people]) {
  // Without a `sendAgain` of its own, an entry is sent the second time just like the first, as
  // with the profile.
  const { name, from, fillIn, send, sendAgain = send, call, typed, told, stored } = one;
  // Leaves out the visit, which has none of the three, and lets the code below use them as
  // defined.
  if (!stored || !typed || !told) continue;
  test(`${name} that was given up and changed is there once, as it was typed last`, async ({
    page,
    platform,
  }) => {
    await openSignedIn(page, platform, 'scheduler', from);
    await fillIn(page);
    // Only the first try is to be slow: the hold ends before the form is sent again.
    const slow = platform.faults.hold(call);
    await send(page);
    await goOnWithout(page, slow);
    // The wording depends on what was sent, so any of the phrases that leave the outcome open will
    // do.
    await closeMessage(page, /may have|may be|No answer has come/);
    // Typed while the first answer is still held. That answer then meets a form that has moved on,
    // and must not put the older text back.
    await page.getByLabel(typed).fill('Typed since');
    slow.end();
    // Waits until the first try is through on the platform. The second then meets a record that
    // exists, which is the case where a duplicate could arise.
    await expect.poll(() => platform.received(call).at(-1)?.status).toBe(200);
    await sendAgain(page);
    await expectToast(page, told);
    // One entry with the later text shows both that nothing was stored twice and that the older
    // answer did not win.
    expect(stored(platform)).toEqual(['Typed since']);
  });
}

test('Back while a chooser waits for its answer leaves to it what follows', async ({
  page,
  platform,
}) => {
  await enterRoom(page, platform, 'nurse', addRoom(platform.world));
  await button(page, 'Invite').click();
  await page.getByRole('checkbox', { name: 'Ruth Varga' }).check();
  await button(page, 'Done').click();
  // Held after the names are chosen and before the question is agreed to, as agreeing is what
  // sends the call.
  const slow = platform.faults.hold(ApiEndpoints.inviteUserToChatRoom);
  await answerAlert(page, 'Invite');
  await expect(veil(page)).toBeVisible();
  // Back may neither break off the invitation nor close the chooser by itself; once the answer is
  // there, the chooser goes and the message to the invited person is still sent.
  await goBack(page);
  await expect(veil(page)).toContainText('What you have sent may still arrive.');
  slow.end();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  // Ruth is told.
  await expect.poll(() => platform.received(ApiEndpoints.pushNotification)).toHaveLength(1);
});

test('who does not want to wait for an answer is asked, and leaves without it', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse', '/home');
  await chooseFromMenu(page, 'My profile');
  await page.getByLabel('Display name').fill('Ann, your nurse');
  const slow = platform.faults.hold('updateUser');
  await button(page, 'Update').click();
  await expect(veil(page)).toBeVisible();
  // The step back brings up the offer to go on without waiting; choosing that leads to the
  // question about leaving.
  await goBack(page);
  await button(page, 'Go on without waiting').click();
  // Beside the question: who has read it there needs it no more on the next page.
  await expect(page.locator('app-common-message')).toContainText('may have worked');
  await answerAlert(page, 'Leave without saving');
  await expect(page).toHaveURL('/home');
  slow.end();
  // The save given up by the user still succeeds on the platform, and its late answer must not
  // raise a question on the home page.
  await expect.poll(() => platform.received('updateUser').at(-1)?.status).toBe(200);
  await expect(page.locator('ion-alert')).toHaveCount(0);
});

/** What a tap hits that comes as a question appears, where its main button is. */
function noteEarlyTaps(): string[] {
  // Returned to the test by handle, so it stays the page's own array and goes on filling after
  // this function has ended.
  const hits: string[] = [];
  document.addEventListener('ionAlertWillPresent', ({ target }) => {
    const look = () => {
      // The main button is the one that a hasty tap could hit by mistake, so its centre is the
      // place to look at.
      const main = (target as HTMLElement).querySelector('.alert-ok')!;
      const { x, y, width, height } = main.getBoundingClientRect();
      // Takes the topmost element at that point. The button itself is not hit as long as something
      // else lies over it.
      hits.push(document.elementFromPoint(x + width / 2, y + height / 2)!.className);
    };
    // The event comes before the alert is shown. A tenth of a second later it has its place on the
    // page but is still new to the user.
    setTimeout(look, 100);
  });
  return hits;
}

const questions = [
  {
    name: 'an invitation',
    from: '/home',
    fillIn: fillInvitation,
    send: 'Submit',
    check: ApiEndpoints.checkPatientForCaregiverDocument,
    question: 'This staff will be invited',
    deed: ApiEndpoints.prescribe,
  },
  {
    name: 'a visit',
    from: '/schedule-center/visits',
    // Staff is needed here because the question asks whether to send the visit to somebody by
    // name.
    fillIn: async (page: Page) => {
      await fillNewVisit(page, 'Lab draw');
      await pickStaff(page, 'Ann Lee');
    },
    send: 'Send',
    check: 'visits/check-availability',
    question: 'Send this visit to Ann Lee?',
    deed: ApiEndpoints.manageVisit,
  },
];

// Two calls matter in each case: `check` is held and comes before the question, and `deed` must
// not happen without consent.
for (const { name, from, fillIn, send, check, question, deed } of questions) {
  test(`who wants to leave ${name} doesn't agree to send it`, async ({ page, platform }) => {
    await openSignedIn(page, platform, 'scheduler', from);
    await fillIn(page);
    // A plain evaluate would copy the array while it is still empty; the handle lets the test read
    // it at the end.
    const hits = await page.evaluateHandle(noteEarlyTaps);
    const slow = platform.faults.hold(check);
    await button(page, send).click();
    await expect(veil(page)).toBeVisible();
    await goBack(page);
    // A step that is heard after the answer asks a question of its own.
    await expect(button(page, 'Go on without waiting')).toBeVisible();
    // The answer comes after the step back was noticed, so the question to send appears to a user
    // who is trying to leave.
    slow.end();
    const alert = page.locator('ion-alert');
    await expect(alert).toContainText(question);
    // Cancelling keeps the user on the form, which is why another Back and its own question
    // follow.
    await answerAlert(page, 'Cancel');
    await goBack(page);
    await answerAlert(page, 'Leave without saving');
    await expect(page).toHaveURL(from);
    await expect(alert).toHaveCount(0);
    // Reading calls may share the path, as with visits, so those are left out and the rest must be
    // none.
    expect(platform.received(deed).filter(({ method }) => method !== 'GET')).toEqual([]);
    // One entry for each of the two alerts, the question to send and the question about leaving:
    // both were covered when they were new.
    expect(await hits.jsonValue()).toEqual(['tap-shield', 'tap-shield']);
  });
}

test('a question about a chat is not asked once its list was left', async ({ page, platform }) => {
  const [maria, ann, tom] = [61, 34, 35];
  // Gives the nurses' chat a patient as its sender and two further members, and keeps its room so
  // that the swipe finds that very row.
  const room = addThread(platform, maria, 'Thank you all', { memberIds: [ann, tom] });
  await openSignedIn(page, platform, 'scheduler');
  await page.locator('app-home #message-center').click();
  // The count of staff is asked for before the question about archiving, so holding it keeps the
  // question from appearing.
  const slow = platform.faults.hold(ApiEndpoints.getChatRoomStaffCount);
  await swipeOption(page, room, 'Archive');
  await expect(veil(page)).toBeVisible();
  await goBack(page);
  // The address changes before the pages do.
  await expect(page.locator('app-home')).toBeVisible();
  // Released when the home page is in view, so the answer reaches an app that has left the list.
  slow.end();
  await chooseFromMenu(page, 'My profile');
  // Going on to another page gives a late question time to come up. Looking for an alert right
  // after the release would prove little.
  await expect(page.getByLabel('Display name')).toBeVisible();
  await expect(page.locator('ion-alert')).toHaveCount(0);
});
