import { TestBed } from '@angular/core/testing';
import { EMPTY, Subject } from 'rxjs';
import { type ChatRoomHistory, RoomChannel } from '../../chat-room';
import { SessionTimeout } from '../../core/session/session-timeout';
import { MessageCenterService, ThreadStore } from '../../message-center';
import { VisitChat } from './visit-chat';

const unsent = { id: '002-a', uniqueId: '002-a', userid: 34, message: 'Mine' };
const stored = [2, 1].map((id) => ({ id, userid: 61, messageStatus: 1 }));

it('leaves deleted what was deleted while an older answer was on its way', () => {
  const answers: Subject<ChatRoomHistory>[] = [];
  const channel = {
    ...{ message$: EMPTY, acknowledged$: EMPTY, joined$: new Subject<void>() },
    ...{ queueChanged$: new Subject<object>(), deleteStatus$: new Subject<number>() },
    initSocketEvents: () => undefined,
  };
  const messageCenter = {
    ...{ FailedMessageResendCompleted: EMPTY, updateDeliveryOrReadStatus: () => EMPTY },
    fetchChatMessages: () => answers[answers.push(new Subject()) - 1],
    getFailedMessages: () => [],
    sendMessage: (...[, , , , rows]: object[][]) => [...rows, unsent],
  };
  TestBed.configureTestingModule({
    providers: [
      VisitChat,
      { provide: RoomChannel, useValue: channel },
      { provide: MessageCenterService, useValue: messageCenter },
      { provide: SessionTimeout, useValue: { resumed: EMPTY } },
      { provide: ThreadStore, useValue: { find: () => undefined } },
    ],
  });
  const chat = TestBed.inject(VisitChat);
  chat.open(7);
  answers[0].next({ content: stored });

  channel.joined$.next();
  channel.deleteStatus$.next(2);
  answers[2].next({ content: [{ ...stored[0], messageStatus: 0 }] });
  chat.sendMessage('Mine');
  channel.queueChanged$.next({ uniqueId: unsent.id, state: 'deleted' });
  answers[1].next({ content: stored });
  expect(chat.chatMessages()!.map(({ id, messageStatus }) => [id, messageStatus])).toEqual([
    ['1', 1],
    ['2', 0],
  ]);
});
