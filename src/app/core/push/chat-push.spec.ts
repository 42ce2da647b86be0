/*
 * Tests what ChatPush hands to OutgoingPush and SocketService, both replaced by mocks, while the
 * user record comes from the real SharedService.
 */
import { TestBed } from '@angular/core/testing';
import { SocketService } from '../socket/socket-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { ChatPush } from './chat-push';
import { OutgoingPush } from './outgoing-push';

/**
 * It must return a promise, because ChatPush calls catch on the result.
 */
const sentPushNotification = vi.fn(async () => []);
const emitEvent = vi.fn();

/**
 * The mocks are shared by the tests in this file, so their recorded calls are cleared before each
 * new setup.
 */
function chatPush(): ChatPush {
  vi.clearAllMocks();
  TestBed.configureTestingModule({
    providers: [
      { provide: OutgoingPush, useValue: { sentPushNotification } },
      { provide: SocketService, useValue: { emitEvent } },
    ],
  });
  const user = { userId: 34, tenantId: 5, tenantName: 'Larkfield' } as UserData;
  TestBed.inject(SharedService).userData.set(user);
  return TestBed.inject(ChatPush);
}

// The message brings chatroomid '99', createdby 1 and msg_flag 3. These lose to '12', 34 and 0,
// since the room's fields are written after the message is spread; fromName and userid stay as
// given.
it('invites into a room whose own fields nobody can replace', () => {
  chatPush().inviteAndForwardPushNotification(
    { roomId: 12, createdby: 34 },
    { fromName: 'Ann Lee', userid: 34, chatroomid: '99', createdby: 1, msg_flag: 3 },
    { chatRoomOrToId: 61, userId: '0', pushMessage: 'You were invited' },
  );
  // The loose matchers leave out fields such as sent, which depends on the clock, but pushDeepLink
  // itself must have exactly these four keys.
  expect(sentPushNotification).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      chatRoomOrToId: 61,
      message: 'You were invited',
      pushDeepLink: {
        state: 'group-chat',
        stateParams: { targetID: '12', targetName: 'groupChat' },
        activeMessage: expect.objectContaining({
          fromName: 'Ann Lee',
          userid: 34,
          chatroomid: '12',
          createdby: 34,
          message_group_id: '0',
          messageType: '0',
          msg_flag: 0,
          priorityId: 2,
        }),
        tenantId: 5,
        tenantName: 'Larkfield',
      },
    }),
  );
});

// The message was sent at 100. A last look at 99 lies before it, so a push goes out; 101 lies
// after it, so none does. A false flag stops the push even at 99.
it.each([
  ['nobody had looked since it came', 99, true, 1],
  ['somebody looked after it came', 101, true, 0],
  ['the server sees no need', 99, false, 0],
])('tells a patient that the message is being read when %s', (_, time, flag, pushes) => {
  chatPush().confirmReviewPushNotification({ chatroom_id: 12, userid: 61, sent: 100 });
  // The mocked socket never answers, so the test takes the callback out of the recorded call and
  // plays the server's reply itself.
  const [name, question, answer] = emitEvent.mock.lastCall ?? [];
  expect([name, question]).toEqual([
    'confirmReviewPushNotification',
    { chatRoomId: 12, messageUserId: 61 },
  ]);
  answer(time, flag);
  expect(sentPushNotification).toHaveBeenCalledTimes(pushes);
});
