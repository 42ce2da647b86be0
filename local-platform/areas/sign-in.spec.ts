/*
 * Tests the ways of proving who one is: password, one-time code, the identity service, and the old
 * password where it is replaced. Each test starts its own platform and adjusts the nurse's account
 * to its case. Together they check how often one may guess, when a code is used up, how much of an
 * address or number a message shows, and which sessions a new password ends.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { ServerName } from '../server/servers';
import { callServer, connectSocket } from '../server/testing';
import { startPlatform, type RunningPlatform } from '../start';
import type { Person } from '../world/people';
import { maxGuesses } from './links/guess-limit';
import { sendCode } from './one-time-codes';

let platform: RunningPlatform;
let nurse: Person;

beforeEach(async () => {
  platform = await startPlatform();
  nurse = platform.account('nurse');
  nurse.identity = { id: 'known' };
});
afterEach(() => {
  // The guessing test fakes the date, so the real clock is put back before the platform closes.
  // Returning the promise makes the runner wait for that.
  vi.useRealTimers();
  return platform.close();
});

/**
 * Gives the body as plain text, so that one pattern can be tried on successes and refusals alike,
 * whatever their shape.
 */
async function post(server: ServerName, path: string, body: object, token = ''): Promise<string> {
  const headers = token ? { 'authentication-token': token } : undefined;
  const init = { method: 'POST', headers, body: JSON.stringify(body) };
  return (await callServer(platform, server, path, init)).text();
}

const login = (fields: object) =>
  post('api', `/clinic/vorabel/v4/${ApiEndpoints.loginApi}`, {
    username: nurse.username,
    ...fields,
  });

function changePassword(oldPassword: string, password: string, token: string): Promise<string> {
  const { id: tenantId, key: tenantKey } = platform.world.tenant;
  const account = { userId: nurse.id, username: nurse.username, tenantId, tenantKey };
  const path = `/clinic/vorabel/v4/${ApiEndpoints.resetPassword}`;
  return post('api', path, { ...account, oldPassword, password }, token);
}

// Each row holds a name, a pattern that a success matches and a function that makes one right or
// wrong try. The body of the test is thus the same for every way in.
it.each<[string, RegExp, (isRight: boolean) => Promise<string>]>([
  ['a password', /"userId"/, (isRight) => login({ password: isRight ? nurse.password : 'wrong' })],
  [
    'a code',
    /"userId"/,
    (isRight) => {
      nurse.oneTimeCode = 'instead';
      // Each try sends a fresh code, so the right one tried after the wrong guesses has not been
      // missed before. What blocks it has to be a count that outlasts a single code.
      const { sessionId } = sendCode(platform.world, nurse);
      const otp = isRight ? platform.world.codes.get(sessionId)!.code : 'wrong';
      return login({ password: '', otp, sessionId });
    },
  ],
  [
    'a password at the identity service',
    /SUCCESS/,
    (isRight) =>
      post('identity', '/api/v1/authn', {
        username: nurse.username,
        password: isRight ? nurse.password : 'wrong',
      }),
  ],
  [
    'a code at the identity service',
    /SUCCESS/,
    (isRight) =>
      post('identity', '/api/v1/authn/factors/totp/verify', {
        stateToken: platform.world.identity.give({ kind: 'state', personId: nurse.id }),
        passCode: isRight ? '246810' : 'wrong',
      }),
  ],
  [
    'the old password, where it is replaced',
    /"status":0/,
    (isRight) =>
      changePassword(
        isRight ? nurse.password! : 'wrong',
        'a newer one',
        platform.openSession('nurse').token,
      ),
  ],
])('%s can be guessed five times, then not for five minutes', async (_what, success, guess) => {
  for (let count = 0; count < maxGuesses; count++) expect(await guess(false)).not.toMatch(success);
  // The right answer has to fail here as well; a wrong one would be refused even without a limit.
  expect(await guess(true)).toContain('too many wrong tries');
  // Only Date is faked, so that timers which the requests may need keep running. 301,000 ms is one
  // second more than the five minutes.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 301_000 });
  expect(await guess(true)).toMatch(success);
});

it('a code is used up only by the sign-in that it was good for', async () => {
  // In this mode password and code are both needed. The same code has to outlive a wrong password
  // and then an account that is still pending, work once both are in order, and fail when it is
  // tried again.
  nurse.oneTimeCode = 'also';
  const { sessionId } = sendCode(platform.world, nurse);
  const otp = platform.world.codes.get(sessionId)!.code;
  const signIn = (password: string) => login({ password, otp, sessionId });
  expect(await signIn('wrong')).not.toContain('"userId"');
  nurse.account = 'pending';
  expect(await signIn(nurse.password)).not.toContain('"userId"');
  nurse.account = 'active';
  expect(await signIn(nurse.password)).toContain('"userId"');
  expect(await signIn(nurse.password)).not.toContain('"userId"');
});

it('whoever types a user name learns no address from it', () => {
  // A message may repeat the user name, which was typed anyway. Where the address differs, only
  // its first letter and domain may show, and of a phone number just the last two digits.
  expect(sendCode(platform.world, nurse).message).toContain(nurse.username);
  Object.assign(nurse, { username: 'annlee', email: 'ann@home.test' });
  expect(sendCode(platform.world, nurse).message).toContain(' a***@home.test');
  expect(sendCode(platform.world, nurse, 'sms').message).toMatch(/ \*+\d\d\.$/);
});

it('a changed password ends all sessions but the one that changed it', async () => {
  const [own, other] = [platform.openSession('nurse'), platform.openSession('nurse')];
  const colleague = platform.openSession('scheduler');
  const socket = connectSocket(platform, other.token);
  const isCut = new Promise((resolve) => socket.on('disconnect', resolve));
  // The connection has to stand before the password changes, or there would be nothing to cut. The
  // disconnect listener is already in place by then, so the event can't be missed.
  await new Promise<void>((resolve) => socket.on('connect', () => resolve()));
  expect(await changePassword(nurse.password!, 'a newer one', own.token)).toContain('"status":0');
  // Undefined means still running: the session that made the change and the colleague's go on, and
  // the nurse's other one has ended as expired.
  expect([own.ended, other.ended, colleague.ended]).toEqual([undefined, 'expiry', undefined]);
  // Has no expectation of its own: if the socket stayed open, the test would run into its time
  // limit.
  await isCut;
});
