/*
 * Runs RoomCalls together with the real CallSetup, while the video area, the phone's permissions,
 * the server and the room are fakes. Each test sets up a fresh room 7, feeds call events through
 * VideoCallLink or taps the button, and then looks at what reached the area and which messages
 * were shown. The real SharedService supplies the user and the configuration, so both must be set
 * before a tap.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { ConfigKeys } from '../../core/constants/config-keys';
import { PlatformInfo } from '../../core/device/platform-info';
import { VideoCallPermissionService } from '../../core/device/video-call-permission-service';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { Pages } from '../../core/helpers/pages';
import { SharedService } from '../../core/state/shared-service';
import { UserData } from '../../core/state/user-data';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import type { RoomCallArea } from '../../core/video/room-call-area';
import { VIDEO_CALL_AREA, VideoCallLink } from '../../core/video/video-call-link';
import { ChannelQuestion } from '../../shared-ui/channel-question/channel-question';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';
import { RoomSwitches } from '../page/room-switches';
import { RoomCalls } from './room-calls';

/**
 * A complete record: createRoom() accepts a room only with both a key and a name.
 */
const roomData = { host: 'h', roomEntity: 'e', roomKey: 'key', roomName: 'name', roomPin: '1' };

class FakeVideoArea {
  /**
   * Empty means that no call was begun from here; RoomCalls compares it with the room's id as
   * text.
   */
  callInitiatedRoomId = '';
  videoConnect = vi.fn<RoomCallArea['videoConnect']>();
  iosAudioPreLoad = vi.fn(() => Promise.resolve());
  loadScript = vi.fn();
  videoRoomCreate = vi.fn((): Promise<object> => Promise.resolve(roomData));
  videoRoomDelete = vi.fn();
}

/**
 * By default a browser, no question about the channel, and a chat partner who has an account.
 */
function setUp({ platformValue = 'web', asks = false, other = 'Enrolled' } = {}) {
  const area = new FakeVideoArea();
  const told: string[] = [];
  const common = {
    // Messages and toasts land in the same list, so an empty list proves that the user was told
    // nothing by either.
    showMessage: (text: string) => told.push(text),
    showToast: ({ message }: { message: string }) => told.push(message),
  };
  const question = { ask: vi.fn<ChannelQuestion['ask']>(() => Promise.resolve('link')) };
  const phone = {
    checkMicroPhoneAuthorizationStatus: vi.fn(() => Promise.resolve(true)),
    checkCameraPermission: vi.fn(() => Promise.resolve(true)),
  };
  const graphql = { sendAppLessVideoData: vi.fn(() => of({ data: {} })) };
  // Stands for members that are loaded; a new call would stop without them.
  const areKnown = () => Promise.resolve(true);
  const fakes: [unknown, unknown][] = [
    [FakeVideoArea, area],
    [VIDEO_CALL_AREA, () => Promise.resolve(FakeVideoArea)],
    [ChannelQuestion, question],
    [CommonService, common],
    [PeopleGraphqlService, graphql],
    [PlatformInfo, { platformValue, isNative: platformValue !== 'web' }],
    [Room, { roomId: 7, isOneWay: signal(false) }],
    [RoomHistory, { getLastMessage: () => undefined }],
    [RoomMembers, { areKnown, roomUsers: signal([]), chatWithUserType: signal(other) }],
    [RoomSwitches, { showVideoCallFeature: true }],
    [VideoCallPermissionService, phone],
  ];
  TestBed.configureTestingModule({
    providers: [RoomCalls, Failures, fakes.map(([provide, useValue]) => ({ provide, useValue }))],
  });
  const shared = TestBed.inject(SharedService);
  const config = { [ConfigKeys.enableApplessVideoChat]: asks ? '1' : '0' };
  // connectVideo() gives up without user data, so even tests that don't look at the user need it.
  shared.userData.set({ displayName: 'Ann', config } as unknown as UserData);
  const calls = TestBed.inject(RoomCalls);
  // Starts all taps in the same turn, without waiting for the first, and resolves when every one
  // is through.
  const tap = (times = 1) =>
    Promise.all(Array.from({ length: times }, () => calls.goToVideoChat()));
  const link = TestBed.inject(VideoCallLink);
  return { area, calls, graphql, link, phone, question, shared, tap, told };
}

describe('RoomCalls', () => {
  it('starts one call at a double tap, without a question', async () => {
    const { area, phone, question, tap } = setUp();
    // Both taps get past the preparation, and the second has to be stopped at connect().
    await tap(2);
    // The undefined at the end shows that no step for sending a link is handed over.
    expect(area.videoConnect.mock.calls).toMatchObject([
      [{ ...roomData, resourceId: '7', joinChat: false, applessVideo: false }, undefined],
    ]);
    expect(question.ask).not.toHaveBeenCalled();
    // On the web the app doesn't ask for device permissions itself.
    expect(phone.checkCameraPermission).not.toHaveBeenCalled();
  });

  it('joins the call of its own room only, until that ends', async () => {
    const { area, calls, link, tap } = setUp({ asks: true });
    // An event for room 8 must not change what room 7 offers.
    link.onGoingVideoCall.next({ roomId: 8, roomData });
    expect(calls.offer()).toBe('start');
    // Ids arrive as text or as numbers; "7" has to match the room's 7. The end of a call in room 8
    // then leaves the offer at "join".
    link.onGoingVideoCall.next({ roomId: '7', roomData });
    link.videoCallEndByInitiator.next({ chatroomId: 8 });
    expect(calls.offer()).toBe('join');

    await tap();
    expect(area.videoRoomCreate).not.toHaveBeenCalled();
    // Although the configuration asks for a channel, joining skips the question and sends no link.
    expect(area.videoConnect.mock.calls).toMatchObject([
      [{ roomKey: 'key', joinChat: true }, undefined],
    ]);
    link.videoCallEndByInitiator.next({ chatroomId: '7' });
    expect(calls.offer()).toBe('start');

    // A call that was begun from here is not offered for joining, even when its own event comes
    // in.
    area.callInitiatedRoomId = '7';
    link.onGoingVideoCall.next({ roomId: 7, roomData });
    expect(calls.offer()).toBe('start');
  });

  it('calls somebody without an account by link, once the link is sent', async () => {
    const { area, graphql, question, tap, told } = setUp({ asks: true, other: 'Virtual' });
    // Only the first attempt to send fails; later ones fall back to the fake's success.
    graphql.sendAppLessVideoData.mockReturnValueOnce(throwError(() => new Error('No')));
    await tap();
    // Somebody who isn't enrolled can be reached by link alone, so that is the only channel
    // offered.
    expect(question.ask).toHaveBeenCalledWith(expect.any(String), ['link']);
    // The fake area never runs the callback, so the test takes it from the recorded call and runs
    // it by hand.
    const [request, sendLink] = area.videoConnect.mock.calls[0];
    expect(request.applessVideo).toBe(true);
    expect(await sendLink?.({ hasEnded: false })).toBe(false);
    // splice(0) also empties the list, so the next check sees new messages only.
    expect(told.splice(0)).toEqual(['MESSAGES.VIDEO_CREATION_FAILED']);

    // Who has hung up hears nothing of the link, and may be in the next call of this room.
    graphql.sendAppLessVideoData.mockReturnValueOnce(throwError(() => new Error('No')));
    expect(await sendLink?.({ hasEnded: true })).toBe(false);
    expect(told).toEqual([]);

    expect(await sendLink?.({ hasEnded: false })).toBe(true);
    const sent = { ...roomData, chatroomId: 7 };
    expect(graphql.sendAppLessVideoData).toHaveBeenLastCalledWith(sent, expect.anything());
  });

  it('on a phone starts nothing without the camera', async () => {
    const { area, phone, tap, told } = setUp({ platformValue: 'ios' });
    // Refuses the camera once. The second tap then gets through, which also shows that a stopped
    // attempt doesn't block the next one.
    phone.checkCameraPermission.mockResolvedValueOnce(false);
    await tap();
    expect([told, area.videoRoomCreate.mock.calls]).toEqual([[], []]);
    await tap();
    expect(area.videoConnect).toHaveBeenCalledOnce();
  });

  it('gives the room back if the chat was left meanwhile', async () => {
    const { area, tap } = setUp();
    // The page counts as open at first, because connectVideo() checks this once before it creates
    // the room.
    const isLeft = vi.spyOn(TestBed.inject(Pages), 'isLeft').mockReturnValue(false);
    area.videoRoomCreate.mockImplementationOnce(async () => {
      // The chat is left while the room is being created, so the later check finds a new room that
      // nobody will enter and has it deleted.
      isLeft.mockReturnValue(true);
      return roomData;
    });
    await tap();
    expect(area.videoRoomDelete.mock.calls).toEqual([[roomData]]);
    expect(area.videoConnect).not.toHaveBeenCalled();
  });

  it('tells when there is no video room', async () => {
    const { area, shared, tap, told } = setUp();
    // A key without a name is no usable room, though the request itself succeeded.
    area.videoRoomCreate.mockResolvedValueOnce({ roomKey: 'key' });
    await tap();
    expect(told).toEqual(['MESSAGES.VIDEO_CREATION_FAILED']);
    expect(area.videoConnect).not.toHaveBeenCalled();
    // The failed attempt must not leave the app in its loading state.
    expect(shared.isLoading()).toBe(false);
  });
});
