/*
 * Goes back by the browser's history or by a swipe and checks that the topmost open thing closes
 * first, while the page below and its address stay. Menus, dialogs and questions are each opened
 * on a real page of the app, with rooms and visits put into the local platform beforehand. Some
 * tests hold back answers or break off the gesture, to go back at an awkward moment.
 */
import { postMessage } from '../../local-platform/areas/messaging/announcements';
import { addRoom } from '../../local-platform/areas/messaging/builders';
import { addVisit } from '../../local-platform/areas/visits/visits';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { chooseFromMenu, rowOf } from '../chat-room/action-steps';
import { enterRoom, messageTexts, roomPath, untilInRoom } from '../chat-room/room-page';
import { calendarPath, entries, openCalendar } from '../schedule-center/calendar-page';
import { leadTo } from '../support/controls';
import { breakOffSwipeBack, swipeBack } from '../support/finger';
import { Phone } from '../support/phone';
import { openSignedIn } from '../support/session';
import { expect, test } from '../support/test';

test('Back closes the menu on the first page, and then leaves the app at once', async ({
  page,
  platform,
}) => {
  await openSignedIn(page, platform, 'nurse');
  const menu = page.getByRole('navigation', { name: 'Menu' });
  // The second round shows that closing the menu by Back leaves the history fit for opening it
  // again.
  for (const time of ['first', 'second']) {
    await page.getByRole('button', { name: 'Menu' }).click();
    await expect(menu).toBeFocused();
    await page.goBack();
    await expect(menu, `closed for the ${time} time`).toBeHidden();
    await expect(page).toHaveURL('/home');
  }
  // With the menu closed, one Back is enough to reach the address visited before the app. Entries
  // left over from the two openings would keep the user on the home page.
  await page.goBack();
  await expect(page).toHaveURL(/build-info\.json$/);
});

test('Back closes the menu also while the page below waits for something', async ({
  page,
  platform,
}) => {
  // Both calls are held back before the app starts, so the home page is still at work when the
  // menu opens.
  const counts = platform.faults.hold('mySignatureRequestCount');
  const notices = platform.faults.hold(ApiEndpoints.getAlertMessage);
  await openSignedIn(page, platform, 'nurse');
  await page.getByRole('button', { name: 'Menu' }).click();
  const menu = page.getByRole('navigation', { name: 'Menu' });
  await expect(menu).toBeFocused();
  counts.end();
  // Waits until the second call has been made. Back then comes while the page is waiting for that
  // answer.
  await notices.hasArrived;
  await page.goBack();
  await expect(menu).toBeHidden();
  notices.end();
});

test('Back closes a visit and its dialog one by one, and drops no page', async ({
  page,
  platform,
}) => {
  // With no other visits, the title leads to the one added here.
  platform.world.visits = [];
  addVisit(platform.world, {
    ...{ title: 'Dressing', patientId: 62, staffIds: [38] },
    start: '2027-03-11T09:00',
  });
  await openCalendar(page, platform, 'caregiver');
  const details = page.locator('app-view-modify-event');
  await entries(page, 'Dressing').click();
  await expect(details).toBeVisible();
  await page.goBack();
  await expect(details).toHaveCount(0);
  // Back was used up by closing the details, so the calendar is still the current page.
  await expect(page).toHaveURL(calendarPath);

  await entries(page, 'Dressing').click();
  await details.getByRole('button', { name: 'View', exact: true }).click();
  await page.locator('#btn-decline').click();
  await page.getByLabel('Reason').fill('At the dentist');
  // Two layers are open now, the visit and the dialog for declining it. The first Back takes the
  // dialog only, and the second leads from the visit to the calendar.
  await page.goBack();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page.getByRole('heading', { name: 'Dressing' })).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL(calendarPath);
  await expect(entries(page, 'Dressing')).toBeVisible();
});

test('Back answers "Cancel" to a question, and what is open goes with its page', async ({
  page,
  platform,
}) => {
  const room = addRoom(platform.world, {}, [{ fromId: 34, text: 'Please restart the pump.' }]);
  const [message] = room.messages;
  await enterRoom(page, platform, 'nurse', room);
  await chooseFromMenu(rowOf(page, message), 'Delete message');
  const question = page.locator('ion-alert');
  await expect(question).toBeVisible();
  // The question is about deleting, so Back has to count as "no" and must leave the user in the
  // room.
  await page.goBack();
  await expect(question).toHaveCount(0);
  await expect(page).toHaveURL(roomPath(room));

  await chooseFromMenu(rowOf(page, message), 'Delete message');
  await expect(question).toBeVisible();
  // This time the page changes while the question is open. It has to go along, or it would stand
  // over a page it has nothing to do with.
  await leadTo(page, '/home');
  await expect(page.locator('app-home')).toBeVisible();
  await expect(question).toHaveCount(0);
  // Neither way of losing the question may have deleted the message.
  expect(message.deletedAt).toBeUndefined();
});

test.describe('on an iPhone', () => {
  test.use({ hasTouch: true, isMobile: true });

  test('a swipe back that is broken off leaves the chat open for new messages', async ({
    page,
    platform,
  }) => {
    const [nurse, patient] = [platform.account('nurse').id, platform.account('patient').id];
    const room = addRoom(platform.world, {}, [{ fromId: nurse, text: 'How is the pump?' }]);
    await Phone.hold(page, 'ios');
    await openSignedIn(page, platform, 'nurse', '/message-center/messages/active');
    await page.getByText('How is the pump?').click();
    // The message must not be posted before the nurse has entered the room, and the swipe needs
    // the finished page too.
    await untilInRoom(platform, 'nurse', room);
    await breakOffSwipeBack(page);
    // The broken swipe had begun to uncover the list. The chat must still receive what is posted
    // now, as if it had never been left.
    postMessage(platform, room, { fromId: patient, text: 'It beeps.' });
    await expect(messageTexts(page).last()).toHaveText('It beeps.');

    // A complete swipe does leave the room, and the list already shows the newer text.
    await swipeBack(page);
    await expect(page).toHaveURL('/message-center/messages/active');
    await expect(page.getByText('It beeps.')).toBeVisible();
  });
});
