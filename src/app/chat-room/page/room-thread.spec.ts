/*
 * Checks that settling a room marks its inbox thread as seen when the history holds a list of
 * messages, even an empty one, and leaves the thread alone when there is no list.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { EMPTY } from 'rxjs';
import { MessageCenterService, ThreadStore } from '../../message-center';
import { RoomChannel } from '../channel/room-channel';
import type { ChatMessage } from '../chat-records';
import { RoomHistory } from '../history/room-history';
import { Room } from './room';
import { RoomThread } from './room-thread';

it.each<[string, number, ChatMessage[] | undefined]>([
  ['was shown', 1, []],
  ['could not be loaded', 0, undefined],
])('marks the thread of a room that %s as seen %i times', (_what, times, rows) => {
  // `find` answers with a thread for whatever id it gets, so `settle` goes straight to `markSeen`
  // and doesn't ask for `isMaskedChild`, which the stub of the room lacks.
  const store = { find: () => ({}), markSeen: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      RoomThread,
      { provide: MessageCenterService, useValue: {} },
      { provide: Room, useValue: { roomId: 7, isChatUpdated: false } },
      { provide: RoomChannel, useValue: { message$: EMPTY } },
      { provide: RoomHistory, useValue: { chatMessages: signal(rows) } },
      { provide: ThreadStore, useValue: store },
    ],
  });
  TestBed.inject(RoomThread).settle();
  expect(store.markSeen).toHaveBeenCalledTimes(times);
});
