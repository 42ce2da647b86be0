/*
 * Checks which opening hours OutgoingPush works out from the settings, and whether a notification
 * leaves as a push, as a mail or not at all. Tests sign a user in through pushOf, with the clock
 * fixed and the device's zone set to India, so times set for the server come out nine and a half
 * hours later. Angular's HTTP testing backend catches the pushes, and the emitEvent mock stands in
 * for the socket that carries the mails.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { ConfigKeys } from '../constants/config-keys';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { OutgoingPush } from './outgoing-push';

const emitEvent = vi.fn();

/** The server's clock is four hours behind UTC, India's five and a half before it. */
const afternoonInIndia = '2026-12-23T17:00:00+05:30';
/**
 * This is 9:30 at the server, and the afternoon above is 7:30. The default window, 9:00 to 6:00
 * there, is therefore open now and closed in the afternoon.
 */
const eveningInIndia = '2026-12-23T19:00:00+05:30';

/**
 * Call it once per test, since TestBed accepts no configuration after the first inject. The cast
 * lets a test give just the user fields it needs.
 */
function pushOf(user: Partial<UserData>): OutgoingPush {
  TestBed.configureTestingModule({
    providers: [
      provideHttpClient(),
      provideHttpClientTesting(),
      { provide: SocketService, useValue: { emitEvent } },
    ],
  });
  TestBed.inject(SharedService).userData.set(user as UserData);
  return TestBed.inject(OutgoingPush);
}

beforeEach(() => {
  // The mock is shared by the whole file, and the sending tests count its calls.
  emitEvent.mockClear();
  vi.stubEnv('TZ', 'Asia/Kolkata');
  // Only Date is faked. Real timers keep running, so nothing that waits on them gets stuck.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(afternoonInIndia) });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

describe('working hours', () => {
  const { workingHour, enableMultiSite, branchWorkingDays } = ConfigKeys;
  const day = {
    [ConfigKeys.homeInfusionStartTime]: '9:0',
    [ConfigKeys.homeInfusionEndTime]: '17:30',
  };
  // In India this is 16:30 to 18:00, the branch's morning below 16:15 to 17:30, and the day above
  // 18:30 to 3:00. As all differ, the expected window shows which pair of settings was read.
  const siteMorning = { [ConfigKeys.chatStartTime]: '7:0', [ConfigKeys.chatEndTime]: '8:30' };
  const branchMorning = {
    [ConfigKeys.branchStartTime]: '6:45',
    [ConfigKeys.branchEndTime]: '8:0',
  };
  const oneSite = { ...day, ...branchMorning };
  const sites = { ...oneSite, [enableMultiSite]: '1' };
  // Without a colon the fallback 9:00 is used as it stands, not moved to India's clock, while the
  // missing end is moved from 6:00 to 15:30.
  const unreadable = { [ConfigKeys.homeInfusionStartTime]: 'nine' };

  // Each row has the tenant's settings, the site's, the expected window as start hour and minute,
  // then end hour and minute, and whether 17:00 on a Wednesday lies in it. The day off has the
  // same window as the row before, but its days leave out 3.
  it.each([
    ['from nine to six at the server without settings', {}, {}, [18, 30, 15, 30], false],
    ['by half-hour zones and over midnight', oneSite, siteMorning, [18, 30, 3, 0], false],
    ['by the site before the clinic', sites, siteMorning, [16, 30, 18, 0], true],
    [
      'not on a day off',
      sites,
      { ...siteMorning, [branchWorkingDays]: '1,2' },
      [16, 30, 18, 0],
      false,
    ],
    ['from nine here for an unreadable time', unreadable, {}, [9, 0, 15, 30], false],
  ])('opens chats %s', (_, config, siteConfigs, window, isWorkingHours) => {
    const hours = pushOf({ config, siteConfigs }).checkBranchHours(true);
    // Compares by position, so it relies on the order in which checkBranchHours lists its fields.
    expect(Object.values(hours)).toEqual([isWorkingHours, ...window]);
  });

  it('never closes a chat that is open day and night, but its branch', () => {
    const push = pushOf({ config: { ...oneSite, [workingHour]: '1' } });
    expect(push.checkBranchHours(true)).toEqual({ isWorkingHours: true });
    expect(push.checkBranchHours(false)).toEqual({
      isWorkingHours: true,
      homeInfusionStartTimeHours: 16,
      homeInfusionStartTimeMinutes: 15,
      homeInfusionEndTimeHours: 17,
      homeInfusionEndTimeMinutes: 30,
    });
  });
});

describe('sending', () => {
  const nurse = { userId: 34, group: '2', displayName: 'Ann Lee', tenantId: 5, config: {} };
  const patient = { ...nurse, userId: 61, group: '3', displayName: 'Maria Santos' };
  const notification = { chatRoomOrToId: 12, userId: '0', message: 'Hello' };

  it.each([
    ['a nurse at any hour', nurse, afternoonInIndia, 0, 'push'],
    ['a patient while the branch is open', patient, eveningInIndia, 0, 'push'],
    ['a patient while it is closed', patient, afternoonInIndia, 0, 'mail'],
    ['a nurse during a second check', nurse, afternoonInIndia, 1, 'nothing'],
    ['a patient during a second check', patient, eveningInIndia, 1, 'mail'],
  ])('goes out for %s', async (_, user, time, showDoubleVerificationStatus, way) => {
    vi.setSystemTime(new Date(time));
    // Not awaited yet: a push settles only when the request is answered further down.
    const sent = pushOf(user).sentPushNotification({
      ...notification,
      showDoubleVerificationStatus,
    });
    // Unlike expectOne, match accepts that there is no request, as the mail and nothing rows need.
    const pushes = TestBed.inject(HttpTestingController).match(({ url }) =>
      url.endsWith('/push-notification.php'),
    );
    pushes.forEach((push) => push.flush({}));
    await expect(sent).resolves.toEqual([]);
    expect(pushes).toHaveLength(way === 'push' ? 1 : 0);
    expect(emitEvent).toHaveBeenCalledTimes(way === 'mail' ? 1 : 0);
    if (way !== 'mail') return;
    // The sender's group goes out as roleId, and showDoubleVerificationStatus must not be passed
    // on.
    expect(emitEvent.mock.lastCall).toEqual([
      'sendEmailNotification',
      {
        ...notification,
        senderName: 'Maria Santos',
        tenantId: 5,
        subject: expect.anything(),
        roleId: '3',
      },
    ]);
  });

  it('leaves out what is not given, and tells when the server refuses', async () => {
    const sent = pushOf(nurse).sentPushNotification({
      ...notification,
      privilegeKey: '',
      source: { sourceId: '2', sourceCategoryId: '' },
    });
    const push = TestBed.inject(HttpTestingController).expectOne(() => true);
    // The blank privilegeKey and sourceCategoryId must be absent, as toEqual would fail on an
    // empty string.
    expect(push.request.body).toEqual({
      ...notification,
      environment: 'test',
      pushNotificationUpdated: true,
      senderId: 34,
      sourceId: '2',
    });
    expect(push.request.headers.get('Content-Type')).toContain('form-urlencoded');
    push.flush(null, { status: 500, statusText: 'Error' });
    await expect(sent).rejects.toBeDefined();
  });
});
