/*
 * Tests the call service together with the real ring, call and media classes behind it, and fakes
 * only the edges such as socket, video SDK, native plugin, push, questions and tones. setUp wires
 * this up and returns the fakes with a few helpers: start places a call, hear plays in a socket
 * event, and sent lists what went out. Time is faked too, so a test moves through rings, delays
 * and limits with pass and checks what has been sent, shown or connected by then.
 */
import { TestBed } from '@angular/core/testing';
import { Observable, Subject, of } from 'rxjs';
import { ActivityService } from '../core/activity/activity-service';
import { VideoConstants } from '../core/constants/video-constants';
import { PlatformInfo } from '../core/device/platform-info';
import { VideoPlugin } from '../core/device/video-plugin';
import { VideoSdk } from '../core/device/video-sdk';
import type { GuestConnection, ParticipantListener } from '../core/device/video-sdk-types';
import { PeopleGraphqlService } from '../core/graphql/people-graphql-service';
import { OutgoingPush } from '../core/push/outgoing-push';
import { LogoutService } from '../core/session/logout-service';
import { SessionTimeout } from '../core/session/session-timeout';
import { SocketService } from '../core/socket/socket-service';
import { SharedService } from '../core/state/shared-service';
import type { UserData } from '../core/state/user-data';
import { CommonService } from '../core/ui/common-service';
import { NavController } from '../core/ui/nav-controller';
import { Questions } from '../core/ui/questions';
import { TextService } from '../core/ui/text-service';
import { VideoCallLink } from '../core/video/video-call-link';
import { CallTones } from './call/call-tones';
import { CurrentCall } from './call/current-call';
import { HangUp } from './call/hang-up';
import { IosMedia } from './media/ios-media';
import { WebMedia } from './media/web-media';
import { VideoCallService } from './video-call-service';

const { invalidToken, terminated } = VideoConstants.vidyoFailure;
const userData = { userId: 1, displayName: 'Ann' } as UserData;
/**
 * roomKey and roomName must not be empty, or acceptCall shows its failure message instead of
 * starting the call.
 */
const roomData = { host: 'h', roomEntity: '5', roomKey: 'key', roomName: 'name', roomPin: '1' };
/**
 * The room is the one that start uses as resourceId, so events for '7' concern the same call in
 * both directions.
 */
const ring = { roomId: '7', fromId: '2', from: 'Bo', roomData, chatroomUsersList: [] };

/** Any method that is asked for is a spy. */
function spies<T extends object>(own = {} as T) {
  // A promise that resolves with an object first asks it for then. A spy there would pass for a
  // thenable that never settles, and CreateVidyoConnector would hang.
  const made: Record<string | symbol, unknown> = { then: undefined, ...own };
  return new Proxy(made, {
    // The first read makes the spy and keeps it, so a test sees the same one that the code has
    // called. Entries from own win over new spies.
    get: (_, name) => (name in made ? made[name] : (made[name] = vi.fn(() => Promise.resolve()))),
  }) as T & Record<string, ReturnType<typeof vi.fn>>;
}

function setUp(platformValue = 'web') {
  const attempts: GuestConnection[] = [];
  // No attempt succeeds or fails by itself. Its options are kept, so that a test can call
  // onFailure when it wants to.
  const connector = spies({ ConnectToRoomAsGuest: (one: GuestConnection) => attempts.push(one) });
  const client = { CreateVidyoConnector: () => Promise.resolve(connector) };
  const emitted: [string, { action?: string }][] = [];
  const listeners = new Map<string, (args: unknown[]) => void>();
  const socket = {
    emitEvent: (name: string, data: object) => emitted.push([name, data]),
    // A listener is known only once someone subscribes, and a second one for the same name
    // replaces the first. void keeps the returned Map from being handed to RxJS as a teardown.
    subscribeEvent: (name: string) =>
      new Observable((to) => void listeners.set(name, (args) => to.next(args))),
  };
  const common = spies();
  const conference = spies();
  // A question stays open by default, as if nobody answered. Tests that need an answer queue one
  // before the ring comes in.
  const questions = spies({ ask: vi.fn(() => new Promise(() => undefined)) });
  const graphql = { deleteVideoData: vi.fn(() => of({})) };
  const [push, idle] = [spies(), spies()];
  const ending = new Subject<void>();
  const fakes: [unknown, unknown][] = [
    [ActivityService, spies()],
    [CallTones, spies()],
    [CommonService, common],
    [LogoutService, { ending }],
    [NavController, spies()],
    [OutgoingPush, push],
    [PeopleGraphqlService, graphql],
    [PlatformInfo, { platformValue }],
    [Questions, questions],
    [SessionTimeout, idle],
    [SocketService, socket],
    [VideoPlugin, { conference }],
    [VideoSdk, { load: () => Promise.resolve(), createClient: () => Promise.resolve(client) }],
  ];
  TestBed.configureTestingModule({
    providers: fakes.map(([provide, useValue]) => ({ provide, useValue })),
  });
  const shared = TestBed.inject(SharedService);
  // acceptCall gives up without a word when there is no user.
  shared.userData.set(userData);
  const tokens = new Subject<{ token: string }>();
  // Replaced before the service exists. No token arrives until a test calls tokens.next, which
  // leaves room for a hang-up in between.
  vi.spyOn(TestBed.inject(VideoCallLink), 'generateVidyoTocken').mockReturnValue(tokens);
  // Creating the service already subscribes it to accepted rings and to ending.
  const service = TestBed.inject(VideoCallService);
  // Starts the socket listeners; before this, hear finds none and silently does nothing.
  service.callAllFunction();
  return {
    ...{
      attempts,
      common,
      conference,
      connector,
      emitted,
      ending,
      graphql,
      idle,
      push,
      questions,
      service,
      shared,
      tokens,
    },
    // The action says more than the event where there is one: a videoChatReject with the action
    // notAccept is listed as 'notAccept', a videoChatJoin without an action by its name.
    sent: () => emitted.map(([name, { action }]) => action ?? name),
    hear: (name: string, data: object) => listeners.get(name)?.([data]),
    hangUp: () => TestBed.inject(HangUp).disconnect(),
    start: (joinChat = false, beforeConnect?: () => Promise<boolean>) => {
      // A web call connects only after this signal, which the overlay gives in the app.
      TestBed.inject(WebMedia).overlayRendered.next();
      // User 1 is the caller, so just user 2 is left to be notified.
      const users = [{ userId: 1 }, { userId: 2 }];
      const request = { ...roomData, resourceId: '7', users, userData, applessVideo: false };
      service.videoConnect({ ...request, joinChat }, beforeConnect);
    },
  };
}

/**
 * The async variant also lets promise callbacks run between timers. With 0 it settles what is
 * pending without reaching a later delay.
 */
const pass = (ms = 0) => vi.advanceTimersByTimeAsync(ms);

describe('VideoCallService', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('neither rings nor connects a call that is hung up at once, or whose link is not sent', async () => {
    const { attempts, hangUp, idle, sent, shared, start } = setUp();
    start();
    // One millisecond short of the 1500 after which the other tests find a web call connected.
    await pass(1499);
    await hangUp();
    start(false, () => Promise.resolve(false));
    await pass(5000);
    // 'initiator' is the action sent on hanging up. A ring would show as videoChatInitiate, and
    // neither call gets that far.
    expect([attempts, sent(), shared.videoCall()]).toEqual([[], ['initiator'], false]);
    expect(idle['resetSessionTimeout']).toHaveBeenLastCalledWith();
  });

  it('shows a call at the tap, and connects it with its camera off once there is a place', async () => {
    const { attempts, connector, hear, questions, sent, service, shared } = setUp();
    // Queued before the ring, because the question is asked as soon as the ring is heard.
    questions['ask'].mockResolvedValueOnce('accept');
    hear('videoChatToUser', ring);
    await pass();
    expect(shared.videoCall()).toBe(true);
    expect(TestBed.inject(CallTones).stopAll).toHaveBeenCalled();
    // There is no connector yet, so the choice has to be remembered until one is made.
    TestBed.inject(CurrentCall).togglePrivacy('camera');
    await pass(5000);
    // Five seconds are well within the wait for a place, so the call is still shown but has made
    // neither a connector nor an attempt.
    expect([attempts, service.checkVideoPluginLoaded()]).toEqual([[], false]);

    TestBed.inject(WebMedia).overlayRendered.next();
    await pass();
    expect([attempts.length, sent()]).toEqual([1, ['videoChatJoin']]);
    expect(connector['SetCameraPrivacy']).toHaveBeenCalledWith({ privacy: true });
  });

  it('connects an iPhone only once its call page has opened the conference', async () => {
    const { conference, start } = setUp('ios');
    start();
    await pass(5000);
    expect(conference['connect']).not.toHaveBeenCalled();
    // VideoCallPage does this in ionViewWillEnter, so here the test takes the part of the page.
    TestBed.inject(IosMedia).openConference();
    await pass();
    expect(conference['connect']).toHaveBeenCalledOnce();
  });

  it('is free for other calls where the call page of an iPhone never comes', async () => {
    const { common, conference, start } = setUp('ios');
    start();
    await pass(60_000);
    expect(TestBed.inject(CurrentCall).call()).toBeUndefined();
    expect(common['showMessage']).toHaveBeenCalledOnce();
    expect(conference['connect']).not.toHaveBeenCalled();
  });

  it('tries five new tokens without ringing again, and hangs up at the sixth refusal', async () => {
    const { attempts, push, sent, shared, start, tokens } = setUp();
    start();
    await pass(1500);
    // The first attempt's refusal brings 'a', and so on until the fifth brings 'e' and a sixth
    // attempt. Its refusal ends the call, so 'f' is no longer used.
    for (const token of ['a', 'b', 'c', 'd', 'e', 'f']) {
      attempts.at(-1)?.onFailure(invalidToken);
      tokens.next({ token });
      await pass();
    }
    // The first attempt used the token of the original request and is left out.
    expect(attempts.slice(1).map(({ token }) => token)).toEqual(['a', 'b', 'c', 'd', 'e']);
    // One videoChatInitiate for six attempts: the retries do not ring again. 'initiator' follows
    // from the hang-up.
    expect([sent(), shared.videoCall()]).toEqual([['videoChatInitiate', 'initiator'], false]);
    expect(push['sentPushNotification'].mock.calls).toMatchObject([
      [{ chatRoomOrToId: [{ userid: 2 }] }],
    ]);
  });

  it('stays after a failure that it tells, and drops a retry that the hang-up overtakes', async () => {
    const { attempts, common, hangUp, shared, start, tokens } = setUp();
    start();
    await pass(1500);
    attempts[0].onFailure(terminated);
    expect(common['showMessage'].mock.calls).toMatchObject([['CUSTOM_ERROR.CONNECTION_LOST', {}]]);
    expect(shared.videoCall()).toBe(true);

    // This refusal asks for a new token, and the call is hung up while that is still on its way.
    attempts[0].onFailure(invalidToken);
    await hangUp();
    start();
    tokens.next({ token: 'late' });
    await pass();
    // With no time passed, the new call is not due to connect. A second attempt could only be the
    // old retry, started by the late token.
    expect(attempts).toHaveLength(1);
  });

  it("leaves as a participant, also after a third person's reject", async () => {
    const { graphql, hangUp, hear, sent, start } = setUp();
    start(true);
    await pass(1500);
    hear('videoChatRejectFromUser', { action: 'user', roomId: '7' });
    await hangUp();
    // videoConnect signals a join twice once connected, first with false and then with true. The
    // reject from outside adds nothing, and 'participant' comes with the hang-up.
    expect(sent()).toEqual(['videoChatJoin', 'videoChatJoin', 'participant']);
    expect(graphql.deleteVideoData).not.toHaveBeenCalled();
  });

  it('gives each ring a minute', async () => {
    const { emitted, hear, questions } = setUp();
    hear('videoChatToUser', ring);
    await pass(30_000);
    // The second ring takes the place of the first, 30 seconds in.
    hear('videoChatToUser', { ...ring, roomId: '8' });
    await pass(59_999);
    // 89,999 ms after the first ring its own minute is long over, yet nothing was sent for room 7.
    // The next millisecond completes the minute of room 8.
    expect(emitted).toEqual([]);
    await pass(1);
    expect(emitted).toMatchObject([['videoChatReject', { action: 'notAccept', roomId: '8' }]]);
    expect(questions['withdraw']).toHaveBeenCalledWith('confrom-notify');
  });

  it("asks again after something else has closed a ring's question", async () => {
    const { hear, questions, shared } = setUp();
    // undefined is a question closed without an answer. Only a second question can reach 'accept'
    // and show the call.
    questions['ask'].mockResolvedValueOnce(undefined).mockResolvedValueOnce('accept');
    hear('videoChatToUser', ring);
    await pass();
    expect(shared.videoCall()).toBe(true);
  });

  it('tells both sides when an accepted call can not start', async () => {
    const { common, hear, questions, sent, shared } = setUp();
    questions['ask'].mockResolvedValueOnce('accept');
    hear('videoChatToUser', ring);
    // The overlay never gets a place for the pictures.
    await pass(30_000);
    expect(common['showMessage']).toHaveBeenCalledOnce();
    // The failed step of an accepted ring turns it down with notAccept for the caller and shows
    // one message here.
    expect([sent(), shared.videoCall()]).toEqual([['notAccept'], false]);
  });

  it('tells whose picture is lost, but not of those who hang up or come back', async () => {
    const { common, connector, hear, start } = setUp();
    TestBed.inject(TextService).use({ VIDEO_MESSAGES: { PICTURE_LOST: 'Lost: {{name}}' } });
    start();
    await pass(1500);
    // Takes the listener from the first registration, to play the part of the SDK.
    const [[people]] = connector['RegisterParticipantEventListener'].mock.calls as [
      [ParticipantListener],
    ];
    const members = ['Bo', 'Cy', 'Di'].map((name) => ({ id: name, name }));
    members.forEach((one) => people.onJoined(one));
    // All three pictures are gone now, but nobody is reported lost until some time has passed.
    members.forEach((one) => people.onLeft(one));
    // Cy has left on purpose, as the server says.
    hear('userLeftRoom', { userId: 3, userName: 'Cy', participents: 1, roomId: '7' });
    // Di comes back under a new id, so only the name can tell that it is the same person. That
    // leaves Bo.
    people.onJoined({ id: 'Di again', name: 'Di' });
    // Drops toasts from the joining and leaving above, so that only the delayed one is counted.
    common['showToast'].mockClear();
    await pass(2000);
    expect(common['showToast']).toHaveBeenCalledOnce();
    expect(common['showToast'].mock.lastCall).toMatchObject([{ message: 'Lost: Bo' }]);
  });

  // The last column is what goes out when another ring follows. On the web the opened call makes
  // the user busy; on iOS no call was opened, so the ring just waits for an answer.
  it.each([
    ['web', 'is busy until it hangs up', ['busyUser']],
    ['ios', 'has no button to hang up with, and can be rung again', []],
  ])('after a ring without a usable room, %s %s', async (platform, _what, answers) => {
    const { attempts, common, hear, sent, service } = setUp(platform);
    // Spreading null adds nothing, so the request has no roomKey and the call never starts.
    service.acceptCall({ ...ring, roomData: null }, { failed: vi.fn() });
    await pass(1500);
    expect(common['showMessage']).toHaveBeenCalledWith('MESSAGES.VIDEO_CREATION_FAILED');
    hear('videoChatToUser', ring);
    expect([attempts, sent()]).toEqual([[], answers]);
  });

  it('ends ring and call at a sign-out', async () => {
    const { connector, ending, hear, sent, shared, start } = setUp();
    hear('videoChatToUser', ring);
    ending.next();
    // A ring left running would send its notAccept within this minute.
    await pass(60_000);
    expect(sent()).toEqual([]);

    start();
    await pass(1500);
    ending.next();
    // Checked without a pass in between: the sign-out has to disconnect at once, not in a later
    // task.
    expect(connector['Disconnect']).toHaveBeenCalledOnce();
    expect(shared.videoCall()).toBe(false);
  });
});
