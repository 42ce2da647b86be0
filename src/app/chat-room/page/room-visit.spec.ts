/*
 * Runs RoomVisit and a real FirstRows against stubbed neighbours, driving them through the
 * subjects that stand for the history, the channel and the resumed session. Each page gets an
 * injector of its own, while SharedService and the navigation stub come from TestBed, so two pages
 * in one test write to the same shared state. Drawing runs on real frames and timers, which is why
 * the tests that depend on it poll for the result.
 */
import { Injector, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { SessionTimeout } from '../../core/session/session-timeout';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import { NavController } from '../../core/ui/nav-controller';
import { RoomChannel } from '../channel/room-channel';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { FirstRows } from './first-rows';
import { Room } from './room';
import { RoomSwitches } from './room-switches';
import { RoomThread } from './room-thread';
import { RoomVisit } from './room-visit';

const resumed = new Subject<void>();

beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [
      { provide: ActivityService, useValue: { trackActivity: vi.fn() } },
      { provide: NavController, useValue: { navigateBack: vi.fn() } },
      { provide: SessionTimeout, useValue: { resumed } },
      { provide: SocketService, useValue: { status: true } },
    ],
  });
});

function createPage(roomId: number, joined: Set<number>, isOut = false) {
  // Being a broadcast keeps RoomVisit from fetching the members once the rows are drawn; the stub
  // of RoomMembers has no method for that.
  const room = { roomId, isInView: false, isBroadcast: () => true, markAsRead: vi.fn() };
  const channel = {
    ...{
      joined$: new Subject<void>(),
      refused$: new Subject(),
      participantsChanged$: new Subject(),
      queueChanged$: new Subject(),
    },
    // Pages that are given the same set add and remove their own id in it, so it shows which rooms
    // are joined at that moment.
    initSocketEvents: () => joined.add(roomId),
    leaveChatRoom: () => joined.delete(roomId),
  };
  const history = {
    ...{ failed$: new Subject<boolean>(), loaded$: new Subject<object>() },
    isFirstPageAwaited: true,
    chatMessages: signal<object[] | undefined>(undefined),
    fetchChatMessages: vi.fn(),
    refresh: vi.fn(),
  };
  const injector = Injector.create({
    parent: TestBed.inject(Injector),
    providers: [
      FirstRows,
      RoomVisit,
      { provide: Room, useValue: room },
      { provide: RoomChannel, useValue: channel },
      { provide: RoomHistory, useValue: history },
      {
        provide: RoomMembers,
        useValue: { patientSiteId: signal([roomId]), isOut: async () => isOut },
      },
      { provide: RoomSwitches, useValue: { isGuest: false } },
      { provide: RoomThread, useValue: { settle: vi.fn() } },
    ],
  });
  return { visit: injector.get(RoomVisit), room, channel, history };
}

it('keeps a room beneath another out of everything until it is back in view', () => {
  const shared = TestBed.inject(SharedService);
  const joined = new Set<number>();
  const state = () => [[...joined], shared.roomID(), shared.tempPatientSiteId()];
  const lower = createPage(1, joined);
  lower.visit.enter();
  const upper = createPage(2, joined);
  // Leaving clears the shared room id only while it is still this room's, and entering then sets
  // it to 2.
  lower.visit.leave();
  upper.visit.enter();

  // Both pages hear these events and both step out, but only the one on top steps in again. The
  // failure finds the lower room out of view, so it doesn't navigate.
  shared.appMinimized.next(true);
  resumed.next();
  lower.history.failed$.next(false);
  expect(state()).toEqual([[2], 2, [2]]);
  expect(lower.room.isInView).toBe(false);
  expect(TestBed.inject(NavController).navigateBack).not.toHaveBeenCalled();

  upper.visit.leave();
  lower.visit.enter();
  expect(state()).toEqual([[1], 1, [1]]);
});

it('marks the room as read once its first rows are drawn, also without a join', async () => {
  const { room, history } = createPage(1, new Set());
  expect(room.markAsRead).not.toHaveBeenCalled();

  history.loaded$.next({ isEarlierPage: false });
  // Nobody has entered: building the page already puts the room in view. Without frames the rows
  // count as drawn 2000 + 50 ms after loading, well within this limit.
  await vi.waitFor(() => expect(room.markAsRead).toHaveBeenCalledOnce(), 10_000);
});

it('refreshes after a join that the first page may be older than, once that is drawn', async () => {
  const { visit, channel, history } = createPage(1, new Set());
  visit.enter();
  channel.joined$.next();
  expect(history.refresh).not.toHaveBeenCalled();

  // The page has now come but isn't drawn yet, so the second join is put off for another reason
  // than the first.
  history.isFirstPageAwaited = false;
  history.chatMessages.set([]);
  history.loaded$.next({ isEarlierPage: false });
  channel.joined$.next();
  expect(history.refresh).not.toHaveBeenCalled();

  await vi.waitFor(() => expect(history.refresh).toHaveBeenCalledTimes(1), 10_000);
  // The refresh that was put off has cleared its flag, so its own result must not start another
  // one, or loading would go round in a loop.
  history.loaded$.next({ isEarlierPage: false });
  expect(history.refresh).toHaveBeenCalledTimes(1);
  expect(history.fetchChatMessages).toHaveBeenCalledTimes(1);
});

it.each([
  ['could not be loaded', false, false, 1],
  ['was never open to the user', true, false, 1],
  ['has lost the user, who is told so by itself', true, true, 0],
])('leaves a room that %s', async (_, isRefused, isOut, moves) => {
  const { history } = createPage(1, new Set(), isOut);
  history.failed$.next(isRefused);
  // A refusal is followed up only after `isOut` has resolved. These turns let that happen, so that
  // the case expecting no navigation isn't checked too early.
  await Promise.resolve();
  await Promise.resolve();
  expect(TestBed.inject(NavController).navigateBack).toHaveBeenCalledTimes(moves);
});
