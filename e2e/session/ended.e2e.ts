/*
 * Takes a nurse's open chat through two kinds of trouble and tells them apart. While the socket
 * server turns connections away, the message waits as Sending and goes out once connections are
 * taken again. When the session itself has expired, the same loss of the socket ends on the login
 * page with a notice.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { writeMessage } from '../chat-room/composer-box';
import { enterRoom, rowWith } from '../chat-room/room-page';
import { expectAccessible } from '../support/accessibility';
import { userNameField } from '../support/sign-in';
import { expect, test } from '../support/test';

test('a session that ends in an open chat leads to the login page, which says so', async ({
  page,
  platform,
}) => {
  const nurse = platform.account('nurse');
  const askedForSession = () => platform.received(ApiEndpoints.getUserSessionDataByToken).length;
  await enterRoom(page, platform, 'nurse', platform.world.rooms[0]);
  const before = askedForSession();

  // The socket server is in trouble, but the session lasts.
  platform.sockets.refuse(true);
  platform.sockets.disconnect();
  await writeMessage(page, 'Are you there?');
  await expect.poll(() => platform.sockets.refused).toBeGreaterThan(2);
  await expect(rowWith(page, 'Are you there?')).toContainText('Sending');
  // Despite more than two refused attempts, one further question about the session is expected:
  // from 1 before, say, to 2.
  await expect.poll(askedForSession).toBe(before + 1);
  platform.sockets.refuse(false);
  await expect(rowWith(page, 'Are you there?')).toContainText('Sent');

  platform.sessions.expire(nurse);
  platform.sockets.disconnect(({ user }) => user === nurse);
  await expect(page).toHaveURL('/login');
  await expect(page.getByRole('alert')).toHaveText('Your session has ended. Please sign in again.');
  await expect(userNameField(page)).toBeVisible();
  await expectAccessible(page);

  // The notice belongs to the moment the session ended, so a fresh load shows the login page
  // without it.
  await page.reload();
  await expect(userNameField(page)).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
});
