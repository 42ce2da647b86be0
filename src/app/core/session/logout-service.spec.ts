/*
 * Ends a session in the ways the app knows and looks at what remains: storage, shared signals,
 * requests, the socket and the page gone to. The setup signs in user 34 of tenant 5 with token T1,
 * and each test bends that session before it ends it. A logout by the user takes the user's unsent
 * messages along, while a session that is given up or gone leaves them. A forced logout first lets
 * the outbox send, so those tests hold the sending open and change things meanwhile.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { AppConstants } from '../constants/app-constants';
import { InAppBrowserPage } from '../device/in-app-browser';
import { PlatformInfo } from '../device/platform-info';
import { SocketService } from '../socket/socket-service';
import { BusyOverlay } from '../state/busy-overlay';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { getStorageItem, setStorageItem } from '../storage/web-storage';
import { NavController } from '../ui/nav-controller';
import { SessionLosses } from '../unsent/session-losses';
import { takeLogoutMessage } from './logout-message';
import { LogoutService } from './logout-service';
import { SessionService } from './session-service';

describe('LogoutService', () => {
  let service: LogoutService;
  let shared: SharedService;
  let http: HttpTestingController;
  const navigateRoot = vi.fn(async () => true);
  const socket = { emitEvent: vi.fn(), closeSocket: vi.fn() };

  // Matching takes the requests off the controller's list of open ones, so a second call would
  // return only newer ones.
  const sent = () => http.match(() => true).map(({ request }) => request);

  beforeEach(() => {
    // The mocks outlive a single test, so calls from earlier ones would spoil the checks for
    // exactly one call. Their implementations stay.
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        { provide: NavController, useValue: { navigateRoot } },
        { provide: SocketService, useValue: socket },
      ],
    });
    service = TestBed.inject(LogoutService);
    shared = TestBed.inject(SharedService);
    http = TestBed.inject(HttpTestingController);
    setStorageItem({ key: 'authToken', value: 'T1' });
    shared.userData.set({ userId: 34, username: 'ann@clinic.test', tenantId: 5 } as UserData);
    shared.userPermissions.set(['SignMessage']);
    shared.messageCount.set(3);
    shared.roomID.set(12);
    // Differs from the value that a logout restores, last month, so that the reset can be seen.
    shared.selectedDateOptions.set(AppConstants.filterSelectedOptions.all);
    shared.setRouterLink.set('/document-center');
  });
  afterEach(() => {
    localStorage.clear();
    sessionStorage.clear();
  });

  it("leaves nothing of a link's session, and the device owner's store as it was", () => {
    const session = TestBed.inject(SessionService);
    sessionStorage.setItem('isVirtual', 'true');
    // The owner's token and the link's lie under different keys, and only the link's may go.
    localStorage.setItem('authToken', 'of the owner');
    localStorage.setItem('appLessHomeToken', 'T1');
    shared.userData.set({ appLessSession: true, authenticationToken: 'T1' } as UserData);
    shared.disableSideMenu.set(true);
    session.applessMessagingFlow.set(true);
    session.tokenData.set({ userId: 131 });

    service.logout();

    // Compares the whole store, so any other key left behind fails the test, too.
    expect({ ...localStorage }).toEqual({ authToken: 'of the owner' });
    expect(navigateRoot).toHaveBeenCalledWith('/appLessPage');
    expect(shared.disableSideMenu() || session.applessMessagingFlow()).toBe(false);
    expect(session.tokenData()).toBeUndefined();
  });

  it.each(['ion-action-sheet', 'ion-toast'])('closes an %s, which may name a patient', (tag) => {
    const overlay = Object.assign(document.createElement(tag), { dismiss: vi.fn() });
    document.body.append(overlay);
    service.logout(false);
    // Comes before the check, so that a failure leaves no overlay in the document for later tests.
    overlay.remove();
    expect(overlay.dismiss).toHaveBeenCalled();
  });

  it('tells the servers with the old token and leaves nothing of the session', () => {
    service.logout();

    const requests = sent();
    expect(requests.map(({ url }) => url.split('/').at(-1))).toEqual([
      'chat-window-logout.php',
      'track-activity.php',
    ]);
    // Both requests must carry T1 although the store has no token any more when the logout
    // returns, so it has to be read before the store is emptied.
    expect(requests.map(({ headers }) => headers.get('Authentication-Token'))).toEqual([
      'T1',
      'T1',
    ]);
    // The tenant comes from the user record, which is gone after the logout, so this must be sent
    // while the record is still there.
    expect(socket.emitEvent).toHaveBeenCalledWith('forseDisconnect', { tenantId: 5 });
    expect(socket.closeSocket).toHaveBeenCalled();
    expect(getStorageItem('authToken')).toBe('');
    // The permissions are spread into the list, so a single one that remained would make it longer
    // than the five expected values.
    expect([
      shared.userData(),
      shared.messageCount(),
      shared.roomID(),
      shared.selectedDateOptions(),
      shared.setRouterLink(),
      ...shared.userPermissions(),
    ]).toEqual([undefined, undefined, undefined, AppConstants.filterSelectedOptions.lastMonth, '']);
    expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/login');
  });

  it('runs whole without a user record, and takes no messages', () => {
    // These belong to user 34, but without a user record nobody can be matched with them, so the
    // text must stay as it is.
    const waiting = '{"5":[{"id":"m1","userId":34}]}';
    setStorageItem({ key: 'failedMessages', value: waiting });
    shared.userData.set(undefined);
    service.logout();
    expect(getStorageItem('authToken')).toBe('');
    expect(getStorageItem('failedMessages')).toBe(waiting);
    expect(navigateRoot).toHaveBeenCalledOnce();
  });

  it("takes the user's unsent messages, and leaves those of who never signed out here", () => {
    const toms = { id: 'm2', userId: 35 };
    // Room 5 loses m1 and keeps the message of user 35. Room 6 holds only one of user 34, whose id
    // is a string here and must match all the same; the emptied room goes as well.
    const value = JSON.stringify({ 5: [{ id: 'm1', userId: 34 }, toms], 6: [{ userId: '34' }] });
    setStorageItem({ key: 'failedMessages', value });
    service.logout();
    expect(JSON.parse(getStorageItem('failedMessages'))).toEqual({ 5: [toms] });
  });

  it.each([
    { last: 'could not be taken up', user: false, token: 'T1', isOffline: false, ends: true },
    { last: 'went on without a network', user: true, token: 'T1', isOffline: true, ends: true },
    { last: 'began without a network', user: true, token: '', isOffline: true, ends: true },
    { last: 'goes on', user: true, token: 'T1', isOffline: false, ends: false },
  ])('at a sign-in, a session that $last: ends = $ends', ({ user, token, isOffline, ends }) => {
    setStorageItem({ key: 'authToken', value: token });
    setStorageItem({ key: 'persistentData', value: '{"searchTextActiveMessages":"Santos"}' });
    setStorageItem({ key: 'failedMessages', value: '{"5":[{"id":"m1","userId":34}]}' });
    if (!user) shared.userData.set(undefined);
    shared.offlineLogin.set(isOffline);

    // A session ends here if it has no user record or runs offline, with or without a token. Only
    // one with a record and a network goes on.
    service.giveUpUnended();
    // In the row without a token this holds either way, so there the checks below decide.
    expect(getStorageItem('authToken')).toBe(ends ? '' : token);
    expect(getStorageItem('persistentData') === '').toBe(ends);
    expect(shared.userData() === undefined).toBe(ends);
    expect(socket.closeSocket).toHaveBeenCalledTimes(ends ? 1 : 0);
    // Unlike a logout, this keeps the unsent messages in every row, also where the session ends.
    expect(getStorageItem('failedMessages')).toContain('m1');
  });

  it.each([
    ['/form-center/view-offline-form', true],
    ['/form-center/pending-forms', false],
    ['/message-center/messages/active/chat/5?createdBy=35', false],
  ])('at %s, whoever began without a network goes on after a gone session: %s', (url, goesOn) => {
    vi.spyOn(TestBed.inject(Router), 'url', 'get').mockReturnValue(url);
    setStorageItem({ key: 'failedMessages', value: '{"5":[{"id":"m1","userId":34}]}' });
    shared.offlineLogin.set(true);
    // The token goes and the messages stay at all three addresses. The user record and the offline
    // mark remain together, and only on the page of the offline form; elsewhere both go and the
    // app navigates once.
    service.endGoneSession();
    expect(getStorageItem('authToken')).toBe('');
    expect(getStorageItem('failedMessages')).toContain('m1');
    expect([shared.userData() !== undefined, shared.offlineLogin()]).toEqual([goesOn, goesOn]);
    expect(navigateRoot).toHaveBeenCalledTimes(goesOn ? 0 : 1);
    // Where she goes on, the sign-in waits for her at the next page.
    expect(takeLogoutMessage()).toEqual({ message: 'MESSAGES.SESSION_ENDED' });
  });

  it('stays on the page when asked to', () => {
    service.logout(false);
    expect(shared.userData()).toBeUndefined();
    expect(navigateRoot).not.toHaveBeenCalled();
  });

  describe('when the user did not ask for it', () => {
    let left: number;
    let endSending: () => void;
    // Reads the notice without removing it, as taking it would, and gives null where none was
    // left.
    const notice = () => JSON.parse(sessionStorage.getItem('logoutMessage') ?? 'null');

    beforeEach(() => {
      // The outbox reads this anew at each count, so a test can change it while the sending runs.
      left = 3;
      const outbox = {
        count: () => left,
        // Stays pending until a test calls endSending, which makes room for events during the
        // sending.
        sendLast: () => new Promise<void>((end) => (endSending = end)),
      };
      TestBed.inject(SessionLosses).outbox = outbox;
    });

    it('first sends what waits, and has the login page tell what is left', async () => {
      const end = service.forceLogout('MESSAGES.SESSION_EXPIRED');
      // Comes while the first call still waits for the outbox. It must neither replace the first
      // reason nor navigate a second time.
      void service.forceLogout('MESSAGES.SESSION_ENDED');
      const overlay = TestBed.inject(BusyOverlay);
      overlay.pageLeft(); // A step back must not uncover the page before.
      expect([overlay.isShown(), overlay.hidesPages()]).toEqual([true, true]);
      expect(shared.userData()).toBeDefined();
      // Two of the three messages got through. The notice must say 1, so the count has to be taken
      // after the sending.
      left = 1;
      endSending();
      await end;
      expect(shared.userData()).toBeUndefined();
      expect(notice()).toEqual({
        userId: 34,
        message: 'MESSAGES.SESSION_EXPIRED',
        unsent: 1,
        hasLostInput: false,
      });
      expect(navigateRoot).toHaveBeenCalledOnce();
      expect(overlay.hidesPages()).toBe(false);
    });

    it('leaves the next user alone when the session has ended meanwhile', async () => {
      const end = service.forceLogout('MESSAGES.SESSION_EXPIRED');
      // The session ends and user 35 signs in while the forced logout still waits. Once it goes
      // on, it must notice this, or it would sign out the wrong user and leave a notice for them.
      service.logout();
      shared.userData.set({ userId: 35 } as UserData);
      endSending();
      await end;
      expect(shared.userData()).toBeDefined();
      expect(notice()).toBeNull();
    });

    it('is gone at once where nothing waits', () => {
      left = 0;
      // Not awaited: with nothing to send, the session must be over before the call returns, with
      // no pause in between.
      void service.forceLogout('MESSAGES.SESSION_EXPIRED');
      expect(shared.userData()).toBeUndefined();
    });
  });

  it.each([
    ['ended by itself', 'MESSAGES.SESSION_EXPIRED', true],
    ['was ended by its user', '', false],
  ])('on a phone, a session that %s (%s) leaves its words: %s', async (_, reason, isKept) => {
    const phone = { isNative: true, platformValue: 'ios', platforms: 'ios', is: () => false };
    // The setup has already injected services, and a module can't be configured after that, so the
    // phone needs a fresh one. Its signals are empty, hence the user is set again.
    TestBed.resetTestingModule().configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        { provide: NavController, useValue: { navigateRoot } },
        { provide: PlatformInfo, useValue: phone },
        { provide: SocketService, useValue: socket },
      ],
    });
    TestBed.inject(SharedService).userData.set({ userId: 34 } as UserData);
    localStorage.setItem('drafts', '{"34 room 5":{"message":"Half"}}');
    localStorage.setItem('failedMessages', '{"5":[{"id":"m1","userId":34}]}');
    // An empty reason stands for a logout that the user asked for, and then the draft and the
    // unsent message go from the phone.
    await TestBed.inject(LogoutService).forceLogout(reason);
    expect(Object.keys(localStorage).sort()).toEqual(isKept ? ['drafts', 'failedMessages'] : []);
    // A missing notice would give undefined and fail in both rows, so one must be left even with
    // an empty reason.
    expect(takeLogoutMessage()?.hasLostInput).toBe(!isKept);
  });

  it('lets others read what the session stored, and take the user elsewhere', () => {
    localStorage.setItem('okta-token-storage', 'tokens');
    const steps: (string | null)[] = [];
    const note = () => steps.push(localStorage.getItem('okta-token-storage'));
    service.ending.subscribe(note);
    service.leave = note;
    service.ended.subscribe(note);
    service.logout();
    // Listeners to the ending still find the tokens, while the way out and the ended event come
    // after the store was emptied. Both note null, so their order is left open.
    expect(steps).toEqual(['tokens', null, null]);
    // A way out that was set takes the place of the usual navigation.
    expect(navigateRoot).not.toHaveBeenCalled();
  });

  it('closes the page over the app, and bears one that is closed already', () => {
    // Throws as a page may that is closed already; the logout must still forget it and navigate.
    const close = vi.fn(() => {
      throw new Error('closed');
    });
    shared.browser.set({ close } as unknown as InAppBrowserPage);
    service.logout();
    expect(close).toHaveBeenCalled();
    expect(shared.browser()).toBeUndefined();
    expect(navigateRoot).toHaveBeenCalled();
  });
});
