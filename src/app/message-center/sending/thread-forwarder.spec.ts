/*
 * Runs the forwarder against a faked HTTP backend and a test socket session, and checks each
 * answer from both ends: what the user is shown, and what leaves over the socket for the room.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { openLiveSession } from '../../../testing/live-session';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { ThreadForwarder } from './thread-forwarder';

/**
 * The angle brackets show that the name is escaped on its way into the notice, and the numeric
 * room id has to come out as the text '7'.
 */
const data = { rerouteBehaviour: 'keepForwarder', toId: 38, chatroomId: 7, forwardUser: '<Pri>' };

it.each([
  [{ success: true, data: {} }, 'SUCCESS_MESSAGES.MESSAGE_FORWARDED', 'Ann Lee to &lt;Pri&gt;'],
  [
    { success: true, data: { invitedMessage: 'Done', invitedUsersInfo: [{ displayName: 'P N' }] } },
    'Done',
    'Ann Lee to P N',
  ],
  [{ success: false, data: { error: { message: 'No' } } }, 'No', undefined],
])('after the answer %j tells the user "%s" and the room %s', async (reply, message, notice) => {
  const common = {
    showMessage: vi.fn(),
    showToast: vi.fn(),
  };
  const socket = await openLiveSession([{ provide: CommonService, useValue: common }]);
  TestBed.inject(TextService).use({
    MESSAGES: { CHAT_FORWARD_SOCKET_MSG: '{{fromName}} to {{forwardedToName}}' },
  });
  // Not awaited yet, because the promise settles only once the request below has been answered.
  const result = TestBed.inject(ThreadForwarder).forward(data);
  TestBed.inject(HttpTestingController)
    .expectOne(({ url }) => url.endsWith('reroute-message.php'))
    .flush(reply);
  expect((await result)?.success).toBe(reply.success);
  if (notice) expect(common.showToast).toHaveBeenCalledWith({ message, color: 'success' });
  else expect(common.showMessage).toHaveBeenCalledWith(message, { isFailure: true });
  // Without a notice the expected value is undefined, so a refused forward must emit no room
  // message.
  expect(socket.payload('userMessagetoServer')).toEqual(
    notice && expect.objectContaining({ data: notice, chatRoomId: '7', notificationToId: 38 }),
  );
});
