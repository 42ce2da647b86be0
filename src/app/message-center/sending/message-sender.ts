import { Service, inject, untracked } from '@angular/core';
import { Subject, filter, firstValueFrom, merge, race, timer } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { SessionFeature } from '../../core/areas/session-feature';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { SocketEvents } from '../../core/constants/socket-events';
import { logError } from '../../core/http/log-error';
import { SocketService } from '../../core/socket/socket-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { SessionLosses } from '../../core/unsent/session-losses';
import { JoinRecords } from './join-records';
import { MessageQueue } from './message-queue';
import { fetchMessageUniqueId } from './message-rules';
import {
  ChatMessagePayload,
  MessageAcknowledgement,
  MessageReceipt,
  QueueChange,
  SystemMessagePayload,
} from './message.records';
import { RoomConnection } from './room-connection';

/** Nobody can use the app meanwhile, nor see what is on its pages. */
const lastTryMs = 5000;

/** The waiting messages go on without the overlay then. */
const longestVeilMs = 2000;

const { duplicate, eventSourceComponent } = AppConstants;

/** A cut while a longer text was on its way may be the server's answer to its length. */
const suspiciousLength = 100_000;
const maxCuts = 2;

/**
 * The one place from which messages leave. Each is queued first, and emitted only on a confirmed
 * connection, into a joined room, behind all older ones of that room. It leaves the queue when the
 * server has acknowledged it; the server knows a repeat by its id.
 */
@Service()
export class MessageSender implements SessionFeature {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly joinRecords = inject(JoinRecords);
  private readonly overlay = inject(BusyOverlay);
  private readonly queue = inject(MessageQueue);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  private readonly acknowledged = new Subject<MessageAcknowledgement>();
  private readonly roomJoined = new Subject<{ roomId: number; accepted: boolean }>();

  /** Of every room, also of one that has been left since. */
  readonly acknowledged$ = this.acknowledged.asObservable();
  private readonly changed = new Subject<QueueChange>();
  readonly queueChanged$ = this.changed.asObservable();
  /** The server's answer to each join of the open room. */
  readonly roomJoined$ = this.roomJoined.asObservable();
  private readonly refused = new Subject<number>();
  /** A room that is not in view, and does not let its waiting messages in. */
  readonly refusedRoom$ = this.refused.asObservable();
  /** True at the end of a resend, false when there was nothing to send. */
  readonly FailedMessageResendCompleted = new Subject<boolean>();

  private readonly open = this.shared.ofSession<{ id: number; component: string } | undefined>(
    undefined,
  );
  /** What this page has written and never emitted, and whether it is its room's first message. */
  private readonly neverEmitted = new Map<string, boolean>();
  /** How often the connection was lost while a long message was on its way. */
  private readonly cuts = new Map<string, number>();
  /** Rooms that refused the join or stayed silent; they wait for the next message or connection. */
  private readonly passedOver = new Set<number>();
  private connection?: RoomConnection;
  private run?: { connection: RoomConnection; roomId?: number; done?: Promise<void> };

  constructor() {
    inject(SessionLosses).outbox = {
      count: () => untracked(() => this.queue.count()),
      sendLast: () => this.sendLast(),
    };
    this.socket.socketStatusUpdated.subscribe(() => {
      if (this.socket.status || !this.connection) return;
      this.suspectLongest(this.connection);
      this.connection.end();
      this.connection = undefined;
    });
  }

  socketConnected(): void {
    void this.resendAllFailedMessages();
  }

  /**
   * The room in view. It is joined now, and again on every new connection until it is left.
   * @param component a value of `eventSourceComponent`
   */
  enterRoom(roomId: number, component: string = eventSourceComponent.chatPage): void {
    untracked(() => {
      const before = this.open()?.id;
      if (before !== undefined && before !== roomId) this.leaveRoom(before);
      this.open.set({ id: roomId, component });
      // Otherwise `socketConnected` joins it: only then does every area listen for the answers.
      if (this.connection) this.join(this.connection, roomId);
    });
  }

  leaveRoom(roomId: number): void {
    if (this.openRoomId !== roomId) return;
    this.open.set(undefined);
    // A room whose messages are on their way is left when they have arrived.
    if (this.run?.roomId !== roomId) this.connection?.leave(roomId);
  }

  send(payload: ChatMessagePayload, { isFirst = false } = {}): void {
    const roomId = Number(payload.chatroomId);
    this.queue.addToFailedMessages([payload], roomId);
    this.neverEmitted.set(payload.id, isFirst);
    this.sendRoomNow(roomId);
  }

  /** For a message whose files are on the server now. False when it does not wait for them any more. */
  sendUploaded({ upload, ...message }: ChatMessagePayload, data: string): boolean {
    const { chatroomId, id: uniqueId } = message;
    // Its writer may have deleted it, or another tab have sent it.
    if (!upload || !this.queue.takeOut(chatroomId, uniqueId)) return false;
    this.send({ ...message, data });
    const change = { chatroomId: Number(chatroomId), uniqueId, message: data };
    this.changed.next({ ...change, state: 'sending' });
    return true;
  }

  /** For a message that the server would not take. */
  tryAgain(chatroomId: number, uniqueId: string): void {
    if (!this.queue.setFailed(chatroomId, uniqueId, false)) return;
    this.changed.next({ chatroomId, uniqueId, state: 'sending' });
    this.sendRoomNow(chatroomId);
  }

  /**
   * For a message that waits while its writer says that it is urgent after all. False when the server
   * may have taken it as it was.
   */
  makeUrgent(chatroomId: number, uniqueId: string): boolean {
    const entry = this.queue.makeUrgent(chatroomId, uniqueId);
    return !!entry?.upload || (!!entry?.pushData && this.neverEmitted.has(uniqueId));
  }

  discard(chatroomId: number, uniqueId: string): void {
    this.queue.removeFailedMessage(chatroomId, uniqueId);
    this.changed.next({ chatroomId, uniqueId, state: 'deleted' });
  }

  sendSystemMessage(payload: SystemMessagePayload): void {
    if (payload.chatRoomId === undefined) this.joinOpenRoomLast();
    this.socket.emitEvent(SocketEvents.userMessagetoServer, payload);
  }

  /** Dropped when it would come late, or be shown in a room that a resend passes through. */
  sendTyping(text: string | false): void {
    const roomId = this.openRoomId;
    if (roomId !== undefined && this.connection?.lastJoined === roomId) {
      this.socket.emitEvent(SocketEvents.typing, text);
    }
  }

  async resendAllFailedMessages(): Promise<void> {
    const connection = this.connect();
    if (!connection) return;
    const hasEntries = Object.keys(this.queue.waiting()).length > 0;
    if (hasEntries) {
      this.activity.trackActivity({
        type: ActivityNames.messaging,
        name: ActivityNames.resendFailedMessages,
        des: ActivityNames.resendFailedMessagesDes,
      });
      this.common.dismissPopover();
      this.passedOver.clear();
      const sending = Promise.resolve(this.sendAll(connection));
      // While the server is silent the user can write: it joins what waits.
      const wait = new Promise<void>((end) => setTimeout(end, longestVeilMs));
      const shown = Promise.race([sending, wait]);
      await this.overlay.during(shown, 'LOADER_MESSAGES.FAILED_MESSAGE_RESEND');
      await sending;
    }
    this.completeResendProcess(hasEntries);
  }

  private async sendLast(): Promise<void> {
    const hasFiles = () => this.queue.uploading().length > 0;
    const hasWaiting = () => hasFiles() || Object.keys(this.queue.waiting()).length > 0;
    const isOver = merge(
      this.FailedMessageResendCompleted.pipe(filter(() => !hasFiles())),
      merge(this.acknowledged, this.changed).pipe(filter(() => !hasWaiting())),
      this.socket.tokenRefused,
    );
    const over = firstValueFrom(race(isOver, timer(lastTryMs)));
    // Not when the client would try again by itself: that may be seconds away.
    if (this.socket.status) void this.resendAllFailedMessages();
    else this.socket.connectSocket();
    await over;
  }

  completeResendProcess(done = true): void {
    this.FailedMessageResendCompleted.next(done);
  }

  /** The room in view. */
  get openRoomId(): number | undefined {
    return untracked(this.open)?.id;
  }

  private sendRoomNow(roomId: number): void {
    this.passedOver.delete(roomId);
    const connection = this.connect();
    if (!connection) return;
    this.resendFailedMessage(connection, roomId);
    void this.sendAll(connection);
  }

  /** The confirmed connection, if there is one. */
  private connect(): RoomConnection | undefined {
    if (this.connection || !this.socket.status) return this.connection;
    const connection = new RoomConnection(this.socket, (roomId, accepted) => {
      if (accepted) this.resendFailedMessage(connection, roomId);
      if (roomId === this.openRoomId) this.roomJoined.next({ roomId, accepted });
      else if (!accepted) this.refused.next(roomId);
    });
    this.connection = connection;
    this.socket
      .subscribeEvent(SocketEvents.updateUserMessage, this)
      .subscribe(([receipt]) => this.takeReceipt(receipt));
    this.joinOpenRoomLast();
    return connection;
  }

  private join(connection: RoomConnection, roomId: number): void {
    const open = this.open();
    const component = open?.id === roomId ? open.component : eventSourceComponent.resendFailed;
    const record = this.joinRecords.create(roomId, component);
    if (record) connection.join(record);
  }

  private joinOpenRoomLast(): void {
    const { connection, openRoomId } = this;
    if (connection && openRoomId !== undefined && connection.lastJoined !== openRoomId) {
      this.join(connection, openRoomId);
    }
  }

  /** Goes through the rooms that have entries. One run at a time; it picks up what is added. */
  private sendAll(connection: RoomConnection): Promise<void> | undefined {
    if (this.run?.connection === connection) return this.run.done;
    const run: NonNullable<typeof this.run> = { connection };
    this.run = run;
    run.done = (async () => {
      while ((run.roomId = this.nextRoom(connection)) !== undefined) {
        await this.sendRoom(connection, run.roomId);
      }
      if (this.run === run) this.run = undefined;
      this.joinOpenRoomLast();
    })();
    return run.done;
  }

  private nextRoom(connection: RoomConnection): number | undefined {
    if (connection.hasEnded) return undefined;
    const hasWork = (roomId: number, entries: ChatMessagePayload[]) =>
      connection.isAwaiting(roomId) || entries.some(({ id }) => !connection.hasEmitted(id));
    const [key] =
      Object.entries(this.queue.waiting()).find(
        ([room, entries]) => !this.passedOver.has(Number(room)) && hasWork(Number(room), entries),
      ) ?? [];
    return key === undefined ? undefined : Number(key);
  }

  private async sendRoom(connection: RoomConnection, roomId: number): Promise<void> {
    const isJoined = () => connection.stateOf(roomId) === 'joined';
    const isJoining = () => connection.stateOf(roomId) === 'joining';
    if (!isJoined() && !isJoining()) this.join(connection, roomId);
    this.resendFailedMessage(connection, roomId);
    await connection.until(() => !isJoining() && !(isJoined() && connection.isAwaiting(roomId)));
    if (connection.hasEnded) return;
    const isSettled = isJoined() && !connection.isAwaiting(roomId);
    if (!isSettled) {
      connection.forgetUnanswered(roomId);
      this.passedOver.add(roomId);
    }
    if (roomId !== this.openRoomId) connection.leave(roomId);
  }

  /** Emits the entries of a joined room that this connection has not carried yet. */
  private resendFailedMessage(connection: RoomConnection, roomId: number): void {
    if (connection.stateOf(roomId) !== 'joined') return;
    const waiting = this.queue.waiting()[roomId] ?? [];
    const entries = waiting.filter(({ id }) => !connection.hasEmitted(id));
    // The end of the user's typing may have been lost together with the messages.
    if (connection.lastJoined === roomId && entries.some(({ id }) => !this.neverEmitted.has(id))) {
      this.socket.emitEvent(SocketEvents.typing, false);
    }
    for (const entry of entries) {
      const remove = () => this.queue.removeFailedMessage(roomId, entry.id);
      const isFirst = this.neverEmitted.get(entry.id);
      this.neverEmitted.delete(entry.id);
      if (Number(entry.chatroomId) !== roomId) {
        remove();
        continue;
      }
      const payload = isFirst ? { ...entry, firstUserMessageFromChatroom: true } : entry;
      connection.emit(payload, (answer) => {
        if (answer?.status) this.setAside(entry, JSON.stringify(answer));
        // What was never sent before is followed by a receipt, which also names its new id.
        else if (isFirst === undefined) remove();
        else return;
        connection.settle(entry.id);
      });
    }
  }

  private suspectLongest(connection: RoomConnection): void {
    const [longest] = Object.values(this.queue.waiting())
      .flat()
      .filter(({ id, data }) => connection.hasEmitted(id) && data.length > suspiciousLength)
      .sort((a, b) => b.data.length - a.data.length);
    if (!longest) return;
    const cuts = (this.cuts.get(longest.id) ?? 0) + 1;
    this.cuts.set(longest.id, cuts);
    if (cuts < maxCuts) return;
    this.cuts.delete(longest.id);
    this.setAside(longest, `The connection was lost ${cuts} times while it was being sent.`);
  }

  /**
   * It must not hold up the others, nor go out by itself once its writer has been told.
   * @param reason for the log
   * @param problem for the writer: markup
   */
  setAside(
    { id: uniqueId, chatroomId }: ChatMessagePayload,
    reason: string,
    problem?: string,
  ): void {
    if (!this.queue.setFailed(chatroomId, uniqueId, true, problem)) return;
    logError(new Error(`Message ${uniqueId} was not sent. ${reason}`));
    this.changed.next({ chatroomId: Number(chatroomId), uniqueId, state: 'notSent', problem });
  }

  private takeReceipt(receipt: MessageReceipt | undefined): void {
    const uniqueId = receipt && fetchMessageUniqueId(receipt);
    if (!uniqueId || !receipt.chatroomId) return;
    const { id, sent, status } = receipt;
    const chatroomId = Number(receipt.chatroomId);
    this.queue.removeFailedMessage(chatroomId, uniqueId);
    this.connection?.settle(uniqueId);
    this.acknowledged.next({ chatroomId, uniqueId, id, sent, isDuplicate: status === duplicate });
    // While the room is open, it tells the inbox of what is written there.
    if (chatroomId === this.openRoomId || this.queue.waiting()[chatroomId]?.length) return;
    this.shared.messageListUpdated.next(AppConstants.update);
  }
}
