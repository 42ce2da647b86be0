/*
 * Checks that a user-name lookup that fits two people mails each name to their shared address, and
 * leaves out a third with the same details in a linked branch.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { callServer } from '../server/testing';
import { startPlatform } from '../start';
import { addStaff } from '../world/builders';

it('tells all who share a name and an address the user names that they can sign in with', async () => {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const { world } = platform;
  const [firstName, lastName, email] = ['Kim', 'Reed', 'reeds@mail.test'];
  for (const username of ['kim', 'kim.junior']) {
    addStaff(world, { firstName, lastName, email, username });
  }
  // `matchesLookup` passes over anybody with a `branchId`; a mail for `reed` would make the list
  // three long and fail the match.
  const [branch] = world.linkedBranches;
  addStaff(world, { firstName, lastName, email, username: 'reed', branchId: branch.id });
  const query = new URLSearchParams({ firstName, lastName, email });
  await callServer(platform, 'core', `/${ApiEndpoints.userLookupEndpoint}?${query}`);
  expect(world.mailbox.sent).toMatchObject([
    { to: email, text: 'Your user name is kim.' },
    { to: email, text: 'Your user name is kim.junior.' },
  ]);
});
