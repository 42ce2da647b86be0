/*
 * Drives the token checks of a running platform through its HTTP servers, as browsers with mailed
 * links would. Before each test a fresh platform sends the demo links; the test takes a token from
 * the mailbox, opens the link and then proves the person's identity, or fails to. Each call of
 * `open` plays a separate browser, because the session and file token it holds come from that one
 * opening. Settings, accounts and codes are read and changed directly in the platform's world.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { RoutePaths } from '../../../src/app/core/constants/route-paths';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';
import { linksIn } from '../../world/mailbox';
import { linkPatientId, sendDemoLinks } from './demo-links';
import { maxGuesses } from './guess-limit';

/**
 * The checks accept this as the birth date of the links' patient. The first test also searches a
 * reply for its year, so the two must change together.
 */
const dob = '1953-07-23';

let platform: RunningPlatform;

beforeEach(async () => {
  platform = await startPlatform();
  sendDemoLinks(platform);
});

afterEach(() => {
  // Real time comes back before the platform closes, even if the test that fakes the clock fails
  // halfway.
  vi.useRealTimers();
  return platform.close();
});

function tokenTo(path: string): string {
  const links = platform.world.mailbox.sent.flatMap(linksIn).map((link) => new URL(link));
  // Mail is kept oldest first, so `findLast` yields the newest link to that path. If none was
  // sent, the test fails here with a TypeError.
  return links.findLast(({ pathname }) => pathname === path)!.searchParams.get('token')!;
}

function callApi(endpoint: string, session = '') {
  const headers = { 'authentication-token': session };
  return callServer(platform, 'api', `/api/vorabel/v4/${endpoint}`, { headers });
}

async function post(endpoint: string, headers: Record<string, string>, body: object) {
  const init = { method: 'POST', headers, body: JSON.stringify(body) };
  return (await callServer(platform, 'core', `/${endpoint}`, init)).json();
}

/** One browser that opens a download or consent link. */
async function open(path: string = RoutePaths.applessURLPathDownload) {
  const token = tokenTo(path);
  const { data } = await (await callApi(`${ApiEndpoints.tokenValidate}?token=${token}`)).json();
  // A refused account gets a reply without `userData`. The session is then undefined instead of an
  // error, which lets the test of refused accounts look at `data`.
  const session = data.userData?.authenticationToken;
  return {
    data,
    isLetIn: async () => (await callApi(ApiEndpoints.getUserSessionDataByToken, session)).ok,
    getsFile: async () =>
      (
        await callApi(`${ApiEndpoints.formDownload}?applessFileToken=${data.fileToken}`)
      ).headers.get('content-type') === 'application/pdf',
    askForCode: async () => {
      // The code is read from the world by the session ID of the request, which spares the test
      // from searching the mail for it.
      const headers = { token, 'authentication-token': session };
      const { sessionId } = await post(ApiEndpoints.identityValidationSendOtp, headers, {});
      return { sessionId, otp: platform.world.codes.get(sessionId)?.code };
    },
    give: (request: object) =>
      post(ApiEndpoints.identityValidation, { token, 'authentication-token': session }, request),
  };
}

it('opens session and file only to the browser that has passed the check', async () => {
  const [hers, other] = [await open(), await open()];
  expect(JSON.stringify(hers.data)).not.toContain('1953');
  expect([await hers.isLetIn(), await hers.getsFile()]).toEqual([false, false]);
  // The birth date is right, but under the default settings it does not pass without a code.
  expect(await other.give({ dob })).toMatchObject({ status: false });

  const code = { dob, ...(await hers.askForCode()) };
  expect(await hers.give(code)).toMatchObject({ status: true });
  expect(await hers.give(code), 'After an answer that was lost').toMatchObject({ status: true });
  // The code was asked for by the first browser, so it is worth nothing in the second, although
  // both hold the same link.
  expect(await other.give(code)).toMatchObject({ status: false });
  expect([await hers.isLetIn(), await hers.getsFile()]).toEqual([true, true]);
  expect([await other.isLetIn(), await other.getsFile()]).toEqual([false, false]);
});

// With a period of 30, an earlier pass spares the code, and validation decides whether the details
// are still asked. With 0 the pass does not count. With -1 no code is asked even without a pass,
// except in the sixth row, where the birth date would be the only field to validate; a second
// field, as in the last row, makes the code unnecessary again.
it.each([
  ['30', '1', 'DOB', true, 'the details'],
  ['30', '0', 'DOB', true, 'nothing'],
  ['30', '0', 'DOB', false, 'a code'],
  ['0', '1', 'DOB', true, 'a code'],
  ['-1', '0', 'DOB', false, 'nothing'],
  ['-1', '1', 'DOB', true, 'a code'],
  ['-1', '1', 'DOB,LAST_NAME', false, 'the details'],
])(
  'with period %s, validation %s of %s, passed before: %s, demands %s',
  async (period, validates, fields, hasPassed, demand) => {
    Object.assign(platform.world.tenant.config, {
      [ConfigKeys.magiclinkVerificationExpiryTime]: period,
      [ConfigKeys.enablePatientIdentityValidation]: validates,
      [ConfigKeys.patientIdentityValidationFields]: fields,
    });
    if (hasPassed) {
      const earlier = await open();
      await earlier.give({ dob, ...(await earlier.askForCode()) });
    }
    const browser = await open();
    // Three probes tell the demands apart: only 'a code' sets this flag, only 'nothing' gives the
    // file at once, and details without a code open the file in all cases but 'a code'.
    expect(browser.data.isCodeRequired).toBe(demand === 'a code');
    expect(await browser.getsFile()).toBe(demand === 'nothing');
    await browser.give({ dob, lastname: 'Whitney' });
    expect(await browser.getsFile()).toBe(demand !== 'a code');
    // A new device has no memory of the last check, and asks for a code that nobody needs.
    const answer = await browser.give({
      dob,
      lastname: 'Whitney',
      ...(await browser.askForCode()),
    });
    expect(answer).toMatchObject({ status: true });
  },
);

it('asks staff for a code, also where links are to open by themselves', async () => {
  platform.world.tenant.config[ConfigKeys.magiclinkVerificationExpiryTime] = '-1';
  platform.world.person(linkPatientId).group = AppConstants.patientGroupId + 1;
  expect((await open()).data.isCodeRequired).toBe(true);
});

it('stops guesses for five minutes, whichever code they are for', async () => {
  const browser = await open();
  for (let guess = 0; guess < maxGuesses; guess++) {
    // Each wrong guess is for a newly requested code, so the limit can't be counted per code.
    await browser.give({ ...(await browser.askForCode()), dob, otp: 'wrong' });
  }
  const rightAnswer = async () => browser.give({ dob, ...(await browser.askForCode()) });
  expect((await rightAnswer()).message).toContain('too many wrong tries');
  // Only `Date` is faked, because the servers and requests still need timers that run. The 301
  // seconds are one more than the five minutes of the block.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 301_000 });
  expect(await rightAnswer()).toMatchObject({ status: true });
});

it('gives a consent link, which asks for nothing, no other use', async () => {
  const { data, isLetIn } = await open(RoutePaths.appLessUserConsent);
  const token = data.userData.authenticationToken;
  // The session of a consent link works without a check, so its limits are all that hold it back.
  // Both a signature query and the session data have to be refused.
  const answer = await callServer(platform, 'middleware', '/graphql', {
    method: 'POST',
    headers: { authorizationtoken: token },
    body: JSON.stringify({
      query: `{ mySignatureRequest(sessionId: "${token}") { signatureRequest { id } } }`,
    }),
  });
  expect(await answer.text()).toContain('Your link does not allow this.');
  expect(await isLetIn()).toBe(false);
});

it.each([
  ['pending', AppConstants.loginResponseStatus.pendingActivation],
  ['disabled', AppConstants.loginResponseStatus.disable],
] as const)('opens no session for an account that is %s', async (account, status) => {
  platform.world.person(linkPatientId).account = account;
  expect((await open()).data).toMatchObject({ status });
  // The refusal has to come before a session is opened, not merely keep its token out of the
  // reply.
  expect(platform.sessions.tokens).toEqual([]);
});
