/*
 * Drives the booking area over HTTP against a platform started anew for each test, and checks both
 * the answers and the world behind them. The helpers build on one another: asking for a code mails
 * it, verifying reads the newest mail and yields a session, and that session is the token for
 * listing and booking slots. They share the platform and the clinic's id, which are set before
 * each test, and a clock that stands still until a test moves it.
 */
import { randomUUID } from 'node:crypto';
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { callServer } from '../../server/testing';
import { startPlatform, type RunningPlatform } from '../../start';

let platform: RunningPlatform;
let regId: string;

// Only Date is faked, so timers and the HTTP traffic of the tests run on as usual.
beforeEach(async () => {
  // A Tuesday, at ten past ten in New York.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-02T15:10Z') });
  platform = await startPlatform();
  regId = platform.world.booking.regId;
});
afterEach(() => {
  vi.useRealTimers();
  return platform.close();
});

/**
 * Puts the HTTP status beside the fields of the JSON answer, since some refusals show in the one
 * and some in the other. An answer that is not JSON makes this throw.
 */
async function call(method: string, path: string, body?: object, authorization?: string) {
  const answer = await callServer(platform, 'core', `/${path}`, {
    method,
    headers: authorization ? { authorization } : {},
    body: body && JSON.stringify(body),
  });
  return { http: answer.status, ...(await answer.json()) };
}

const nora = { email: 'nora@mail.test', firstName: 'Nora', lastName: 'Quinn', dob: '01/01/1900' };
const max = { firstName: 'Max', lastName: 'Chen', dob: '02/29/2020' };
const timeZone = 'America/New_York';
/**
 * Takes the six digits from the newest mail of all, whoever it went to, so it has to run after the
 * code was sent and before another one is.
 */
const lastCode = () => /\d{6}/.exec(platform.world.mailbox.sent.at(-1)!.text)![0];
const askForCode = (fields = {}) => call('POST', ApiEndpoints.otpSendUrl, { ...nora, ...fields });

/**
 * The defaults are worked out at each call: the newest code, and a captcha answer not used before,
 * because a second use of one is refused.
 */
const verify = (uuid: string, otp = lastCode(), recaptcha = `passed-${randomUUID()}`) =>
  call('POST', `${ApiEndpoints.verifyOTPUrl}?regId=${regId}`, { uuid, otp, recaptcha });

const enter = async () => verify((await askForCode()).patientUuid);

const slots = (token: string, date: string) =>
  call(
    'GET',
    `${ApiEndpoints.getSlotsUrl}?date=${date}&uuid=${regId}&timeZone=${timeZone}`,
    undefined,
    token,
  );

/**
 * The end takes its day from the start: '2027-03-03T08:30' and '09:00' give
 * '2027-03-03T09:00:00Z'. Despite the Z both are the clinic's wall time, and the visit is stored
 * as starting at 08:30.
 */
function book(token: string, start: string, end: string, patientVisitConsent = false) {
  const times = {
    startTimeWithDate: `${start}:00Z`,
    endTimeWithDate: `${start.slice(0, 11)}${end}:00Z`,
  };
  const visit = {
    regId,
    ...times,
    patientVisitConsent,
    patientReminder: true,
    locationTimezone: timeZone,
  };
  return call('POST', ApiEndpoints.createVisitUrl, visit, token);
}

describe('booking', () => {
  it.each([
    [{ dob: '03/07/1950' }, 200, 1],
    [{ email: 'Maria.Santos@mail.test', firstName: 'Maria', lastName: 'santos' }, 200, 0],
    // Her husband, who shares her address.
    [{ email: 'maria.santos@mail.test', firstName: 'Luis', lastName: 'Santos' }, 200, 1],
    [{ dob: '02/31/1950' }, 422, 0],
    [{ dob: '03/07/2050' }, 400, 0],
    [{ email: 'nora' }, 400, 0],
    [{ phoneNumber: '12' }, 400, 0],
    [{ email: 'Shared@mail.test', firstName: 'Ravi', lastName: 'Menon' }, 200, 0],
    // By his father.
    [{ ...max, email: 'wei.chen@mail.test' }, 200, 0],
    [{ ...max, email: 'wei.chen@mial.test' }, 200, 1],
  ])(
    'answers the details %j with %i, and adds %i patients by the code',
    async (fields, http, added) => {
      // Must come before the copy is taken, or the change of address would show up as a
      // difference.
      platform.world.person(136).email = 'shared@mail.test';
      const before = structuredClone(platform.world.people);
      const reply = await askForCode(fields);
      expect(reply).toMatchObject({ http });
      expect(platform.world.people).toEqual(before);
      if (http !== 200) return;
      // A wrong code adds nobody, and it doesn't use up the right one, which still works
      // afterwards.
      await verify(reply.patientUuid, 'wrong');
      expect(platform.world.people).toEqual(before);
      await verify(reply.patientUuid);
      expect(platform.world.people).toHaveLength(before.length + added);
      // New people go to the end, so the former ones can be compared as a block: known patients
      // keep their records unchanged.
      expect(platform.world.people.slice(0, before.length)).toEqual(before);
    },
  );

  it('takes the newest code, once, for three minutes, and each captcha answer once', async () => {
    const { patientUuid } = await askForCode();
    // Exactly three minutes on, validUntil equals the present time, and that already counts as too
    // late.
    vi.advanceTimersByTime(180_000);
    expect(await verify(patientUuid, lastCode(), 'passed-1')).toMatchObject({ status: 'FAILED' });

    await call('PUT', `${ApiEndpoints.resendOTPUrl}?uuid=${patientUuid}`, {});
    // The code is fresh now, but 'passed-1' went with the failed attempt. This refusal and the
    // next come before the code is looked at, so it still works after them.
    expect(await verify(patientUuid, lastCode(), 'passed-1')).toMatchObject({ http: 400 });
    expect(await verify(patientUuid, lastCode(), 'made up')).toMatchObject({ http: 400 });
    expect(await verify(patientUuid)).toMatchObject({ status: 'SUCCESS', timeZone: '-300.1' });
    // The same mail and the same digits, but the success before has cleared the code.
    expect(await verify(patientUuid)).toMatchObject({ status: 'FAILED' });
  });

  it('keeps booking tokens and sessions apart', async () => {
    const { session } = await enter();
    await slots(session, '2027-03-03');
    expect(platform.violations).toEqual([]);

    expect(await slots(platform.openSession('nurse').token, '2027-03-03')).toMatchObject({
      http: 401,
    });
    const search = await call('POST', ApiEndpoints.visitLocationLookup, {}, session);
    expect(search).toMatchObject({ http: 401 });
    // One for the nurse's session at the slots, one for the booking token at the lookup.
    expect(platform.violations).toHaveLength(2);
  });

  it('books a free slot once, and remembers the consent', async () => {
    const { session, userConsent } = await enter();
    expect(userConsent).toBe(false);
    await book(session, '2027-03-03T08:30', '09:00', true);
    expect(platform.world.visits.at(-1)).toMatchObject({
      start: '2027-03-03T08:30',
      timeZone,
      remindsPatient: true,
      booking: { hasConsent: true },
    });
    const owen = await verify((await askForCode({ email: 'owen@mail.test' })).patientUuid);
    const { data } = await slots(owen.session, '2027-03-03');
    // Twenty half hours from 08:00 make a day that ends at 18:00. The second, at 08:30, belongs to
    // the first visitor, so this one sees it as not available.
    expect(data).toHaveLength(20);
    expect(data.slice(0, 3)).toMatchObject(
      [true, false, true].map((availability) => ({ availability })),
    );

    // Sent without consent this time, which must not erase the one given before.
    expect(await book(session, '2027-03-03T09:00', '09:30')).toMatchObject({ status: 'SUCCESS' });
    expect(await enter()).toMatchObject({ userConsent: true });
    // A Saturday, which is no working day here, gives an empty list and not a refusal.
    expect(await slots(session, '2027-03-06')).toMatchObject({ status: 'SUCCESS', data: [] });
  });

  // In turn: a slot of another visitor, one that began ten minutes ago, one after closing time,
  // and a span longer than a single half hour.
  it.each([
    ['2027-03-03T08:30', '09:00', /taken/],
    ['2027-03-02T10:00', '10:30', /passed/],
    ['2027-03-03T18:00', '18:30', /no visit/],
    ['2027-03-03T10:00', '12:00', /no visit/],
  ])('refuses %s to %s', async (start, end, words) => {
    const { session } = await enter();
    await book(session, '2027-03-03T08:30', '09:00');
    // She has not heard of it, and tries again.
    const { data: offered } = await slots(session, '2027-03-03');
    // Her own booking doesn't block the slot for her.
    expect(offered[1]).toMatchObject({ availability: true });
    const again = await book(session, '2027-03-03T08:30', '09:00', true);
    expect(again).toMatchObject({ status: 'SUCCESS' });
    expect(platform.world.visits.at(-1)).toMatchObject({ booking: { hasConsent: true } });

    const other = await verify((await askForCode({ email: 'owen@mail.test' })).patientUuid);
    const { status, data } = await book(other.session, start, end);
    expect([status, data.error.message]).toEqual(['FAILED', expect.stringMatching(words)]);
    // The repeat has updated the visit that was there, and the refused attempt has added none.
    expect(platform.world.visits.filter(({ booking }) => booking)).toHaveLength(1);
  });
});
