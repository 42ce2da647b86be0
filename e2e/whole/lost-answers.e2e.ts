/*
 * Checks what users see and what the servers hold when a request has arrived but its answer is
 * lost, late or an error. The cases are tables of steps, and the loops below turn them into tests:
 * prepare the page, arm a fault on the platform, send, then compare the page and the stored data.
 * The tables differ in what the app can know: whether it can make sure of a single arrival, shows
 * the change along with a warning, settles the matter silently, or can only tell the user where to
 * look. The tests at the end reuse single entries for slow answers, later changes, going offline
 * and leaving the page.
 */
import type { Page } from '@playwright/test';
import { demoTypes } from '../../local-platform/areas/documents/demo-documents';
import type { RunningPlatform } from '../../local-platform/start';
import { sendDemoLinks } from '../../local-platform/areas/links/demo-links';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { demoAccounts } from '../../local-platform/world/people';
import { switchOn } from '../../local-platform/world/settings';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import { RoutePaths } from '../../src/app/core/constants/route-paths';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import { born, linkTo } from '../appless/link-steps';
import { bookedVisits, reachSlots } from '../appointment-booking/booking-steps';
import { choose as chooseOption } from '../chat-room/action-steps';
import { enterRoom } from '../chat-room/room-page';
import { choose, pdfNamed, pickFiles, startRequest } from '../document-center/new-request';
import {
  boxes,
  confirm,
  openDesign,
  openRequest,
  requestWith,
  sign,
  withoutSavedSignatures,
} from '../document-signing/document-page';
import { chooserButton, pickForm, tickRecipient } from '../form-center/lists';
import { addThread, openInbox } from '../message-center/inbox-page';
import { answerAlert, closeMessage, untilMessagesCanShow } from '../support/alerts';
import { button, goOnWithout } from '../support/controls';
import { openSignedIn } from '../support/session';
import { drawSignature } from '../support/signature';
import { expect, test } from '../support/test';
import { chooseSite, openFromSearch, submit } from '../user-enrolment/forms';
import { fillNewVisit, openCalendar } from '../visit-editing/visit-page';

/**
 * One thing a user sends, with the steps around it. The tables further down take just the fields
 * that their loop needs.
 */
interface Sending {
  what: string;
  /** The call whose answer is lost. */
  call: string;
  /** The call by which the app finds out what became of it. */
  lookUp?: string;
  /** With these a server may fail that has taken it; a GraphQL error comes with 200. */
  errors?: number[];
  /**
   * Leads up to the moment before sending. Faults are armed after it, so its own calls run
   * undisturbed.
   */
  prepare: (page: Page, platform: RunningPlatform) => Promise<unknown>;
  /**
   * Some tests call this twice on the same page, so for those entries it must also work from where
   * an unanswered first try leaves the user.
   */
  send: (page: Page) => Promise<unknown>;
  /**
   * What the user sees once it has worked, whether at the first try or a later one.
   */
  ends: (page: Page) => Promise<unknown>;
  /** How often the servers have it, and each piece of news that belongs to it. */
  stored: (platform: RunningPlatform) => number[];
}

/**
 * Counts the signing events that have reached the server, so that news sent twice shows up even if
 * the document was stored once.
 */
const told = (platform: RunningPlatform) =>
  platform.receivedEvents(SocketEvents.obtainSignPollingToServer).length;

/**
 * The order matters: tests further down take the first two entries by position, and rely on both
 * having a `lookUp` and two counts in `stored`.
 */
const sendings: Sending[] = [
  {
    what: 'a document to sign',
    call: 'completeDocumentSignatureRequest',
    lookUp: 'signatureRequest',
    errors: [200],
    prepare: async (page, platform) => {
      await openDesign(page, platform, { typeId: demoTypes.recipient });
      await button(page, 'Add signature').click();
      // Sending waits until the signature box is really on the page.
      await expect(boxes(page)).toHaveCount(1);
    },
    send: (page) => page.locator('#send-document').click(),
    ends: async (page) => {
      await closeMessage(page, 'The document was sent.');
      await expect(page).toHaveURL('/document-center/pending-documents');
    },
    // One reminder and one event for one document.
    stored: (platform) => [platform.world.documentReminders.length, told(platform)],
  },
  {
    what: 'a signature',
    call: 'signDocument',
    lookUp: 'signatureRequest',
    errors: [500],
    // Signs but doesn't confirm, because confirming is the act of sending here.
    prepare: async (page, platform) => {
      const type = { typeId: demoTypes.recipient };
      const request = requestWith(platform, type, [{ fieldForUser: demoAccounts.patient }]);
      await openRequest(page, platform, 'patient', request);
      await sign(page);
    },
    send: confirm,
    ends: (page) => closeMessage(page, 'The signed document has been submitted.'),
    stored: (platform) => [
      platform.world.folderFiles.filter(({ direction }) => direction === 'outgoing').length,
      told(platform),
    ],
  },
  {
    what: 'a document for the chart',
    call: ApiEndpoints.proofOfDeliveryMultipleUpload,
    lookUp: 'mySignatureRequest',
    // With no `errors`, this entry is tried with a lost answer alone.
    prepare: async (page, platform) => {
      await startRequest(page, platform, 'Insurance card');
      await pickFiles(page, ['front.pdf']);
      await choose(page, 'patient', 'Maria Santos', 'Santos');
    },
    send: (page) => page.locator('#next').click(),
    ends: (page) => closeMessage(page, 'The document was submitted.'),
    // The expected name joins the chosen type and the file's name without its ending: "Insurance
    // card" and "front.pdf" give "Insurance card - front".
    stored: ({ world }) => [
      world.signatureRequests.filter(({ name }) => name === 'Insurance card - front').length,
    ],
  },
  {
    what: 'a booking',
    call: ApiEndpoints.createVisitUrl,
    // Has no `lookUp`, so the loop makes one test of it and skips the one with the outage.
    prepare: async (page, platform) => {
      await reachSlots(page, platform);
      await button(page, '09:00 AM').click();
    },
    send: (page) => button(page, 'Confirm').click(),
    ends: (page) => expect(page.getByText('Thank you!')).toBeVisible(),
    stored: (platform) => [bookedVisits(platform).length],
  },
  {
    what: 'a visit',
    call: `POST ${ApiEndpoints.manageVisit}`,
    prepare: async (page, platform) => {
      // Emptied first, so that the number of visits is the number of drafts that arrived.
      platform.world.visits = [];
      await openCalendar(page, platform, 'scheduler');
      await fillNewVisit(page, 'Lab draw');
    },
    send: (page) => button(page, 'Save as draft').click(),
    ends: (page) => closeMessage(page, 'The draft is saved.'),
    stored: (platform) => [platform.world.visits.length],
  },
  {
    what: 'an invitation for which an earlier account is deleted',
    call: ApiEndpoints.deleteUser,
    // The answer that gets lost is that of the deletion, while `stored` counts the invitation that
    // has to follow it. The test thus shows that the flow goes on after the lost step.
    prepare: async (page, platform) => {
      await openSignedIn(page, platform, 'scheduler', '/user/invite');
      await openFromSearch(page, 'Peter', 'Invite patient');
      await chooseSite(page, 'Eastgate');
    },
    send: (page) => submit(page, 'The account of Peter Whitcomb will be deleted'),
    ends: (page) => closeMessage(page, /^\s*The patient was registered and invited/),
    stored: (platform) => [platform.world.invitations.length],
  },
];

test.beforeEach(withoutSavedSignatures);

for (const { what, call, lookUp, prepare, send, ends, stored, errors = [] } of sendings) {
  // `undefined` stands for an answer that never comes. The document to sign has it and 200, each
  // with and without an outage, which makes four tests; the booking has just one.
  for (const status of [undefined, ...errors]) {
    const loss = status ? `the server then fails with ${status}` : 'the answer is lost';
    test(`${what} arrives once, with all that follows, though ${loss}`, async ({
      page,
      platform,
    }) => {
      await prepare(page, platform);
      // Armed after `prepare`, right before the send it is meant for.
      platform.faults.loseReply(call, status);
      await send(page);
      await ends(page);
      // Each count must be 1: [1, 1] passes, while [1, 2] means that something went out twice and
      // [1, 0] that it is missing. It polls because the news may reach the server after the page
      // has shown its message.
      await expect.poll(() => stored(platform)).toEqual(stored(platform).map(() => 1));
    });

    if (!lookUp) continue;
    test(`${what} arrives once, though ${loss} and the connection is back only at the second try`, async ({
      page,
      platform,
    }) => {
      await prepare(page, platform);
      platform.faults.loseReply(call, status);
      // `prepare` may have made the same call already, so the new look-ups are counted from here.
      const looks = platform.received(lookUp).length;
      const outage = platform.faults.fail(lookUp, 500);
      await send(page);
      // Proves that the app has tried to find out while the look-up was failing; otherwise the
      // outage could end without having been noticed.
      await expect.poll(() => platform.received(lookUp).length).toBeGreaterThan(looks);
      await expect(
        page.getByText(/Something (went wrong|broke)|may have been sent/).first(),
      ).toBeVisible();
      outage.end();
      // The second try by the user. The first has already arrived, so the counts below stay at 1
      // only if the app or the server recognises it.
      await send(page);
      await ends(page);
      await expect.poll(() => stored(platform)).toEqual(stored(platform).map(() => 1));
    });
  }
}

/**
 * Opens, as the nurse, a room that she created and that holds one message of her own, with the
 * patient as the other member. Signing, deleting and the switch to links all start from here.
 */
function enterOwnRoom(page: Page, platform: RunningPlatform): Promise<void> {
  const { nurse, patient } = demoAccounts;
  const message = { fromId: nurse, text: 'Please restart the pump.' };
  const room = addRoom(platform.world, { createdBy: nurse, memberIds: [patient] }, [message]);
  return enterRoom(page, platform, 'nurse', room);
}

/** Nobody is told of these changes but by their answer. */
const changes: Pick<Sending, 'what' | 'call' | 'prepare' | 'send' | 'ends'>[] = [
  {
    what: 'a canceled document leaves the list',
    call: 'cancelSignatureDocument',
    prepare: (page, platform) =>
      openSignedIn(page, platform, 'nurse', '/document-center/pending-documents'),
    send: async (page) => {
      await page.locator('app-data-list button.more').click();
      await button(page, 'Cancel').click();
      await page.locator('#reason-confirm').click();
    },
    ends: (page) => expect(page.locator('app-data-list li')).toHaveCount(0),
  },
  {
    what: 'a signature stands under its message',
    call: ApiEndpoints.chatSignatureAction,
    prepare: (page, platform) => enterOwnRoom(page, platform),
    send: async (page) => {
      await button(page, 'Sign message').click();
      await drawSignature(page);
      await button(page, 'Accept').click();
    },
    ends: (page) => expect(page.getByRole('img', { name: 'Signature' })).toBeVisible(),
  },
  {
    what: 'an archived chat leaves the inbox',
    call: ApiEndpoints.archiveInboxItems,
    prepare: (page, platform) => {
      // With the other rooms gone, archiving this one thread must leave the inbox empty, which is
      // what `ends` looks for.
      platform.world.rooms = [];
      addThread(platform, demoAccounts.patient, 'Thank you all');
      return openInbox(page, platform, 'nurse');
    },
    send: async (page) => {
      await button(page, 'Select').click();
      await page.getByRole('checkbox', { name: 'Select all' }).check();
      await page.locator('app-selection-head').getByRole('button', { name: 'Archive' }).click();
      await answerAlert(page, 'Archive');
    },
    ends: (page) => expect(page.getByText('Your inbox is empty')).toBeVisible(),
  },
];

for (const { what, call, prepare, send, ends } of changes) {
  test(`${what}, though the answer is lost`, async ({ page, platform }) => {
    await prepare(page, platform);
    platform.faults.loseReply(call);
    await send(page);
    // The warning and the result are both required: the page can't be sure, but it shows the
    // change all the same. Nothing is sent a second time here.
    await expect(page.locator('app-common-message')).toContainText('may have worked already');
    await ends(page);
  });
}

/** Here the page finds out what became of it, and has nothing to tell. */
const settled: Pick<Sending, 'what' | 'call' | 'prepare' | 'send' | 'ends'>[] = [
  {
    what: 'a message is deleted',
    call: ApiEndpoints.messageStatusEndpoint,
    prepare: (page, platform) => enterOwnRoom(page, platform),
    send: async (page) => {
      await button(page, 'Message actions').click();
      await chooseOption(page, 'Delete message');
      await answerAlert(page, 'Delete');
    },
    ends: (page) => expect(page.getByText('This message was deleted')).toBeVisible(),
  },
  {
    what: 'a chat goes on by links',
    call: ApiEndpoints.applessChatMode,
    prepare: (page, platform) => {
      // Set before the room is opened, so that the page starts with the setting already on.
      switchOn(platform.world, ConfigKeys.enableApplessMessaging);
      return enterOwnRoom(page, platform);
    },
    send: async (page) => {
      await button(page, /^Messages come in the app/).click();
      await answerAlert(page, 'Send as links');
    },
    ends: (page) => expect(button(page, /^Messages come as links/)).toBeVisible(),
  },
  {
    what: 'a relative becomes a contact',
    call: ApiEndpoints.associationRequestValidation,
    prepare: async (page, platform) => {
      sendDemoLinks(platform);
      await page.goto(linkTo(platform, RoutePaths.appLessUserConsent));
      await page.getByLabel('Date of birth').pressSequentially(born);
      await button(page, 'Verify').click();
      // Closes the message of the preparation. Left open, it would be taken for a word about the
      // lost answer at the end of the test.
      await closeMessage(page, 'The date of birth is right.');
    },
    send: (page) => button(page, 'Accept').click(),
    ends: (page) => expect(page.getByText('You are now a contact')).toBeVisible(),
  },
];

for (const { what, call, prepare, send, ends } of settled) {
  test(`${what} without a word about the lost answer`, async ({ page, platform }) => {
    // Installed before the page is opened, so that its timers run on the clock that the test
    // moves.
    await page.clock.install();
    await prepare(page, platform);
    platform.faults.loseReply(call);
    await send(page);
    await ends(page);
    // Lets five seconds pass on the page's clock, so that a message that comes with a delay has
    // its chance to appear before its absence is checked.
    await page.clock.runFor('00:05');
    await expect(page.locator('app-common-message')).toHaveCount(0);
  });
}

/** Nothing tells the servers or the app that a second one is the first. */
const unknowable: Pick<Sending, 'what' | 'call' | 'prepare' | 'send'>[] = [
  {
    what: 'a broadcast',
    call: ApiEndpoints.broadcastMessage,
    // Goes as far as the written message, with the recipients chosen. The test with the attached
    // file starts from the same point.
    prepare: async (page, platform) => {
      await openSignedIn(page, platform, 'nurse', '/message-center/send-bulk-messages');
      await page.locator('#choose-recipient').click();
      await page.getByRole('checkbox', { name: 'Nurse' }).check();
      await page.locator('#submit').click();
      await page.getByLabel('Message', { exact: true }).fill('The office is closed today.');
    },
    send: (page) => button(page, 'Send').click(),
  },
  {
    what: 'a form',
    call: ApiEndpoints.sendForm,
    prepare: async (page, platform) => {
      await pickForm(page, platform, 'Weekly symptom check');
      await tickRecipient(page, 'Maria Santos');
    },
    // Two questions follow the button: first how the form is to reach the patient, then whether to
    // send it.
    send: async (page) => {
      await chooserButton(page, 'Send').click();
      await answerAlert(page, 'In the app');
      await answerAlert(page, 'Send');
    },
  },
];

for (const { what, call, prepare, send } of unknowable) {
  test(`who gets no answer to ${what} reads where to look before a second try`, async ({
    page,
    platform,
  }) => {
    await prepare(page, platform);
    platform.faults.loseReply(call);
    await send(page);
    const message = page.locator('app-common-message');
    await expect(message).toContainText(/may have (gone out|been sent) already. Look/);
    // One message, so the warning isn't doubled by a general error.
    await expect(message).toHaveCount(1);
  });
}

test("a broadcast whose file hasn't arrived is called unsent", async ({ page, platform }) => {
  // Takes the broadcast by its position, so it has to stay the first entry of `unknowable`.
  const [{ prepare, send }] = unknowable;
  await prepare(page, platform);
  await page.locator('#attach-file').setInputFiles([pdfNamed('plan.pdf')]);
  // Here the upload loses its answer and not the broadcast. The message depends on the file, so
  // the app can say for certain that it wasn't sent, and the second Send goes through.
  platform.faults.loseReply(ApiEndpoints.messageFileUpload);
  await send(page);
  await closeMessage(page, "Your file hasn't arrived, so your message wasn't sent.");
  await send(page);
  await closeMessage(page, 'Your broadcast was sent.');
});

test('a signature that an offline patient has confirmed is called unsent until it is sent', async ({
  context,
  page,
  platform,
}) => {
  const request = requestWith(platform, {}, [{ fieldForUser: demoAccounts.patient }]);
  await openRequest(page, platform, 'patient', request);
  await sign(page);
  // Waits while still online until messages can be shown, so that the notice doesn't depend on
  // anything that the page could no longer get.
  await untilMessagesCanShow(page);
  await context.setOffline(true);
  await confirm(page);
  const unsent = page.getByText("This hasn't been sent");
  await expect(unsent).toBeVisible();
  await context.setOffline(false);
  await expect(page.getByText("You're back online.", { exact: true })).toBeVisible();
  // Being online again doesn't send the signature by itself: the notice stays until the patient
  // confirms once more.
  await expect(unsent).toBeVisible();
  await confirm(page);
  await closeMessage(page, 'The signed document has been submitted.');
  await expect(unsent).toHaveCount(0);
});

// These two have a `lookUp`, which the `!` below relies on, and two counts each, which the final
// [1, 1] relies on.
for (const sending of sendings.slice(0, 2)) {
  test(`who doesn't wait for ${sending.what} may try again at once, and it arrives once`, async ({
    page,
    platform,
  }) => {
    await sending.prepare(page, platform);
    // Both calls are held, so the app gets neither the answer nor a way to find out what became of
    // the first try.
    const slow = [sending.call, sending.lookUp!].map((call) => platform.faults.hold(call));
    await sending.send(page);
    await goOnWithout(page, slow[0]);
    await closeMessage(page, 'may have been sent already');
    await sending.send(page);
    // Both tries are at the server before either hold ends. This is the case in which a server
    // that doesn't recognise the second would store it twice.
    await expect.poll(() => platform.received(sending.call)).toHaveLength(2);
    slow.forEach((one) => one.end());
    await sending.ends(page);
    await expect.poll(() => sending.stored(platform)).toEqual([1, 1]);
  });
}

/**
 * The first two sendings again, each with a change that the user makes after the first try. Keys
 * written after the spread replace those of the entry, as `prepare` does for the signature.
 */
const changedSince = [
  {
    ...sendings[0],
    change: async (page: Page) => {
      await button(page, 'Add signature').click();
      await expect(boxes(page)).toHaveCount(2);
    },
  },
  {
    ...sendings[1],
    prepare: async (page: Page, platform: RunningPlatform) => {
      const { patient: fieldForUser } = demoAccounts;
      // Not mandatory, so that the document can be sent with the box ticked as well as unticked.
      // It is ticked before the first try and unticked as the change.
      const tick = { fieldForUser, paletteType: 'Checkbox', mandatory: false } as const;
      const request = requestWith(platform, {}, [{ fieldForUser }, tick]);
      await openRequest(page, platform, 'patient', request);
      await sign(page);
      await page.getByRole('checkbox').check();
    },
    change: (page: Page) => page.getByRole('checkbox').uncheck(),
  },
];

for (const { what, call, prepare, send, change } of changedSince) {
  test(`who changes ${what} that has arrived unanswered reads that the change is missing`, async ({
    page,
    platform,
  }) => {
    await prepare(page, platform);
    const slow = platform.faults.hold(call);
    await send(page);
    // Gives up waiting while the call is still held, so the page doesn't learn that it arrives
    // after all.
    await goOnWithout(page, slow);
    await closeMessage(page, 'may have been sent already');
    slow.end();
    // The first version must have been taken before anything is changed, or the second send could
    // be the one that counts.
    await expect.poll(() => platform.received(call).at(-1)?.status).toBe(200);
    await change(page);
    await send(page);
    // The version that arrived first stands, and the user is told that the change isn't in it,
    // instead of reading a plain success.
    await closeMessage(page, 'without your latest changes');
    await expect(page).toHaveURL('/document-center/pending-documents');
  });
}

test('Back during a slow Send waits, and the request is sent', async ({ page, platform }) => {
  const [sending] = sendings;
  await sending.prepare(page, platform);
  const slow = platform.faults.hold(sending.call);
  await sending.send(page);
  // Back is pressed only once the request has reached the server, so the test covers leaving
  // during a send and not before it.
  await expect.poll(() => platform.received(sending.call)).toHaveLength(1);
  await page.evaluate(() => history.back());
  // No question about leaving may come up, neither now nor after the send has ended, which is why
  // the same check stands again at the end.
  await expect(page.locator('ion-alert')).toHaveCount(0);
  slow.end();
  await closeMessage(page, 'The document was sent.');
  await expect(page).not.toHaveURL(/view-document/);
  await expect(page.locator('ion-alert')).toHaveCount(0);
});
