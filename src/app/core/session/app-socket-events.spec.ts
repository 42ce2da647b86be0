/*
 * Drives AppSocketEvents through a fake socket and watches what reaches SharedService: the record,
 * the document events and the socket's id. The setup puts Ann's record in place and calls
 * `joinAppSocket` once, which only opens the connection; tests that need the join call it again
 * after the confirmation. From there `socket.answer` plays the server's acknowledgements and
 * `socket.receive` its events.
 */
import { TestBed } from '@angular/core/testing';
import { ActivityService } from '../activity/activity-service';
import { InboxService } from '../inbox/inbox-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { AppSocketEvents } from './app-socket-events';
import { FakeSocket } from '../../../testing/fake-socket';
import { SOCKET_CLIENT } from '../socket/socket-client';

/**
 * `app_name` and `session_timeout` are present but blank, which lets a test tell a key that the
 * record holds from one it lacks. `enable_doc_center` is what makes the join listen for document
 * events.
 */
const ann = {
  userId: 34,
  displayName: 'Ann Lee',
  tenantId: 5,
  tenantKey: 'clinic',
  tenantName: 'Clinic',
  profileImageThumbUrl: 'ann.png',
  mySites: [{ id: 7 }],
  authenticationToken: 'T1',
  privileges: ['old'],
  notificationSoundName: 'bell',
  config: { enable_doc_center: '1', app_name: '', session_timeout: null },
  siteConfigs: { working_hour: '1' },
} as unknown as UserData;

describe('AppSocketEvents', () => {
  let events: AppSocketEvents;
  let shared: SharedService;
  let socket: FakeSocket;
  const trackLoginActivity = vi.fn();
  const inbox = { enableFormPolling: vi.fn() };

  beforeEach(async () => {
    // The mock is shared by the whole suite, so calls of an earlier test would otherwise be
    // counted here.
    trackLoginActivity.mockClear();
    socket = new FakeSocket();
    TestBed.configureTestingModule({
      providers: [
        { provide: SOCKET_CLIENT, useValue: async () => () => socket.client },
        { provide: ActivityService, useValue: { trackLoginActivity } },
        { provide: InboxService, useValue: inbox },
      ],
    });
    sessionStorage.setItem('authToken', 'T1');
    shared = TestBed.inject(SharedService);
    shared.userData.set(ann);
    events = TestBed.inject(AppSocketEvents);
    events.joinAppSocket();
    // The client comes from an async factory, so the connection isn't ready when `joinAppSocket`
    // returns. `waitFor` repeats the callback every millisecond until it no longer throws.
    await vi.waitFor(() => socket.answer('isConnected'), { interval: 1 });
  });
  afterEach(() => sessionStorage.clear());

  it('only connects at first, and announces the user once the connection stands', () => {
    expect(socket.names).not.toContain('joinToApp');
    events.joinAppSocket();
    expect(socket.payload('joinToApp')).toEqual({
      user: 34,
      name: 'Ann Lee',
      tenantId: 5,
      tenantKey: 'clinic',
      tenantName: 'Clinic',
      avatar: 'ann.png',
      ver: '2.7',
      application: 'mobile',
      calledFrom: 'loginSuccess',
      sites: [{ id: 7 }],
    });
    // The values are read by position: 88 is second and becomes the activity id, C1 is fourth and
    // becomes the client id.
    socket.answer('joinToApp', 0, 88, 0, 'C1');
    // An acknowledgement without a client id still reports its activity, and C1 has to survive it.
    socket.answer('joinToApp', 0, 89);
    expect(trackLoginActivity.mock.calls).toEqual([[88], [89]]);
    expect(shared.socketClientId()).toBe('C1');
  });

  // The flag holds back the activity report only; the client id is stored as for anybody else.
  it('reports no sign-in for a session that a link opened', () => {
    shared.userData.set({ ...ann, appLessSession: true });
    events.joinAppSocket();
    socket.answer('joinToApp', 0, 88, 0, 'C1');
    expect(trackLoginActivity).not.toHaveBeenCalled();
    expect(shared.socketClientId()).toBe('C1');
  });

  describe('after a change of settings', () => {
    const updates = vi.fn();

    beforeEach(() => {
      updates.mockClear();
      shared.configValuesUpdated.subscribe(updates);
      // Every reconnection joins again; an event must still be handled once.
      events.joinAppSocket();
      events.joinAppSocket();
    });

    it('takes over settings that the record holds, and those of the site', () => {
      socket.receive('updateConfigPolling', {
        configurationType: 'updateTenant',
        tenantData: [
          { configuration_key: 'app_name', configuration_value: 'Care' },
          { configuration_key: 'session_timeout', configuration_value: '15' },
          { configuration_key: 'unknown', configuration_value: '1' },
        ],
        siteConfigs: '{"branch_start_time":"8:0"}',
      });
      // Both parts are merged into what is there: `enable_doc_center` and `working_hour` weren't
      // sent and stay. The site's settings arrive as JSON text, the others as rows of key and
      // value.
      expect(shared.userData()).toMatchObject({
        config: { enable_doc_center: '1', app_name: 'Care', session_timeout: '15' },
        siteConfigs: { working_hour: '1', branch_start_time: '8:0' },
      });
      expect(shared.userData()?.config).not.toHaveProperty('unknown');
      // The setup has joined twice, so a listener left over from the first join would show as a
      // second call.
      expect(updates).toHaveBeenCalledOnce();
    });

    it('takes over the settings beside a text for the site that is no JSON', () => {
      // The spy keeps the expected error out of the test's output and proves that it was logged.
      const log = vi.spyOn(console, 'error').mockReturnValue();
      socket.receive('updateConfigPolling', {
        configurationType: 'updateTenant',
        tenantData: [{ configuration_key: 'app_name', configuration_value: 'Care' }],
        siteConfigs: '{broken',
      });
      expect(log).toHaveBeenCalledOnce();
      expect(shared.userData()).toMatchObject({
        config: { app_name: 'Care' },
        siteConfigs: ann.siteConfigs,
      });
    });

    it('takes over new privileges', () => {
      socket.receive('updateConfigPolling', {
        configurationType: 'updatePrivilage',
        privilageData: ['SignMessage'],
      });
      expect(shared.userData()?.privileges).toEqual(['SignMessage']);
      // The record and the permissions are set in separate steps, so both are looked at.
      expect(shared.userPermissions()).toEqual(['SignMessage']);
    });

    it('announces changes of an unknown kind, which change nothing here', () => {
      socket.receive('updateConfigPolling', { configurationType: 'updateLogo' });
      // `toBe` compares identity: the very record that went in must come back, not an equal copy.
      expect(shared.userData()).toBe(ann);
      expect(updates).toHaveBeenCalledOnce();
    });
  });

  // Each row holds an event and the number of refreshes it causes. A pending signature alone
  // causes none, and an event without a payload must get through without an exception.
  it.each([
    [{ signatureStatus: 'PENDING' }, 0],
    [{ signatureStatus: 'SIGNED' }, 1],
    [{ message: 'A document arrived' }, 1],
    [{ notifyOnSubmit: true }, 1],
    [undefined, 0],
  ])('passes on the document event %j and refreshes the counts %i times', (event, refreshes) => {
    const [passed, refreshed] = [vi.fn(), vi.fn()];
    shared.documentPollingEvent.subscribe(passed);
    shared.documentCountUpdated.subscribe(refreshed);
    events.joinAppSocket();
    socket.receive('obtainSignPolling', event, 2);
    // The whole argument list is handed on, so the 2 arrives beside the event.
    expect(passed).toHaveBeenCalledExactlyOnceWith([event, 2]);
    expect(refreshed).toHaveBeenCalledTimes(refreshes);
  });

  it('leaves document events alone while the document center is off', () => {
    // The setting is read when the join subscribes, so it has to be gone before the second
    // `joinAppSocket`.
    shared.userData.set({ ...ann, config: {} });
    const passed = vi.fn();
    shared.documentPollingEvent.subscribe(passed);
    events.joinAppSocket();
    socket.receive('obtainSignPolling', { message: 'x' });
    expect(passed).not.toHaveBeenCalled();
  });

  // Each row holds the link as the server sends it and the record that a click must hand over.
  // Broken and absent links both end in a blank state, so a click still has something to open.
  it.each([
    ['{"state":"eventDocumentCenter"}', { state: 'eventDocumentCenter' }],
    ['{broken', { state: '' }],
    [undefined, { state: '' }],
  ])('shows a notification that leads to its link %j', (link, pushDeepLink) => {
    const shown: { title: string; options: NotificationOptions; onclick?: () => void }[] = [];
    // Takes the place of the browser's class and keeps every instance, so that the test can click
    // one by calling its `onclick`.
    class FakeNotification {
      onclick?: () => void;
      constructor(
        readonly title: string,
        readonly options: NotificationOptions,
      ) {
        shown.push(this);
      }
      close = vi.fn();
    }
    // The stub must stand before the event arrives, because the notification is built while
    // `receive` runs. Afterwards it can go, since `shown` holds the instance.
    vi.stubGlobal('Notification', FakeNotification);
    const open = vi.fn();
    // No second join is needed here: handing over the callback subscribes to the event by itself.
    events.enablePushNotificationSocket(open);
    socket.receive('pushNotifyToUser', { data: 'New message', push_deep_link: link });
    vi.unstubAllGlobals();

    expect(shown).toHaveLength(1);
    expect(shown[0].options).toMatchObject({ body: 'New message', requireInteraction: true });
    shown[0].onclick?.();
    expect(JSON.parse(open.mock.calls[0][0])).toEqual({ pushDeepLink });
  });
});
