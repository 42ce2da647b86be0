/*
 * Runs a password reset against a started platform and checks that a mailed link works once, that
 * older links end with it and that the count of wrong guesses starts afresh.
 */
import { callServer } from '../server/testing';
import { startPlatform } from '../start';
import { linksIn } from '../world/mailbox';
import { limitGuesses, maxGuesses } from './links/guess-limit';
import { mailPasswordResetLink } from './password-reset';

it('sets a password once, through a mailed link only', async () => {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  const { world } = platform;
  const nurse = platform.account('nurse');
  const mailedPath = () => {
    mailPasswordResetLink(world, nurse);
    const { pathname, search } = new URL(linksIn(world.mailbox.of(nurse).at(-1)!)[0]);
    return pathname + search;
  };
  const save = async (path: string, password: string) => {
    const body = new URLSearchParams({ password });
    return (await callServer(platform, 'identity', path, { method: 'POST', body })).status;
  };
  // Uses up all guesses first, so that the last expectation can show that the reset has cleared
  // them.
  for (let tries = 0; tries < maxGuesses; tries++) limitGuesses(world, nurse, () => 'wrong');
  // The earlier link is never used itself; it has to stop working because the later one was.
  const [earlier, link] = [mailedPath(), mailedPath()];
  const otherKind = world.identity.give({ kind: 'state', personId: nurse.id });

  expect(await save(`/new-password?token=${otherKind}`, 'not the owner')).toBe(410);
  // A password that is too short must leave the token intact, since the next line succeeds with
  // the same link.
  expect(await save(link, 'short')).toBe(400);
  expect(await save(link, 'long & enough')).toBe(200);
  expect(await save(link, 'a second time')).toBe(410);
  expect(await save(earlier, 'an older link')).toBe(410);
  expect(nurse.password).toBe('long & enough');
  expect(
    limitGuesses(world, nurse, () => undefined),
    'She had tried the old one too many times',
  ).toBeUndefined();
});
