import { DestroyRef, Injectable, inject, signal } from '@angular/core';
import { Subject, Subscription, startWith, switchMap } from 'rxjs';
import { SocketEvents } from '../../core/constants/socket-events';
import type { ServerEvent, ServerEvents } from '../../core/socket/socket-protocol';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import {
  type DeleteStatus,
  type IncomingMessage,
  type MessageAcknowledgement,
  MessageSender,
  type QueueChange,
} from '../../message-center';
import type { MessageTagsUpdate } from '../chat-records';
import type {} from '../chat-room.events';
import type {} from '../tagging/tagging.events';
import type {} from '../signing/signing.events';

export type ReadStatus = ServerEvents[typeof SocketEvents.updateUserMessageReadStatus][0];

/** One room's live events, from joining it to leaving it. Each chat screen provides its own. */
@Injectable()
export class RoomChannel {
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  private readonly typing = signal<string | false>(false);
  private readonly activity = signal<number | undefined>(undefined);
  private joined?: { roomId: number; listening: Subscription };

  /** What another member's app says while they type. */
  readonly typingText = this.typing.asReadonly();
  /** When another member last read the room, in seconds. */
  readonly lastUserActivity = this.activity.asReadonly();

  /** The server has let the user in: at first, and after every lost connection. */
  readonly joined$ = new Subject<void>();
  readonly refused$ = new Subject<void>();
  readonly message$ = new Subject<{ record: IncomingMessage; senderName: string }>();
  /** The server has stored a message of the user's. */
  readonly acknowledged$ = new Subject<MessageAcknowledgement>();
  /** The server won't take a message of the user's, or its writer has decided about it. */
  readonly queueChanged$ = new Subject<QueueChange>();
  readonly readStatus$ = new Subject<ReadStatus>();
  /** The id of a message that was deleted or restored. */
  readonly deleteStatus$ = new Subject<number | string>();
  readonly participantsChanged$ = new Subject<void>();
  /** Another member has signed a message, or with "false" removed the signature. */
  readonly signature$ = new Subject<{ id: number | string; sign: string }>();
  readonly tagUpdate$ = new Subject<MessageTagsUpdate>();

  constructor() {
    inject(DestroyRef).onDestroy(() => this.leaveChatRoom());
  }

  /** @param component one of `eventSourceComponent`, for the server's log */
  initSocketEvents(roomId: number, component: string): void {
    this.joined?.listening.unsubscribe();
    const isHere = (id: unknown) => Number(id) === roomId;
    const listening = new Subscription();
    this.joined = { roomId, listening };

    const subscriptions = [
      this.on(SocketEvents.lastUserActivity, ([time]) => this.activity.set(Number(time))),
      this.on(SocketEvents.userTyping, ([text]) => this.typing.set(text || false)),
      this.on(SocketEvents.userMessage, ([record, senderName]) => {
        if (!isHere(record?.chatroomId)) return;
        // Its writer's own word that the typing has ended comes only after a pause.
        this.typing.set(false);
        this.message$.next({ record, senderName });
      }),
      this.on(SocketEvents.updateUserMessageReadStatus, ([status]) => {
        if (status && isHere(status.chatroomId ?? roomId)) this.readStatus$.next(status);
      }),
      this.on(SocketEvents.updateChatroomParticipants, ([change]) => {
        const isOwn = Number(change?.initiatorUserId) === Number(this.shared.userData()?.userId);
        if (isHere(change?.room) && !isOwn) this.participantsChanged$.next();
      }),
      this.on(SocketEvents.signatureFromUser, ([signed]) => this.signature$.next(signed)),
      this.on(SocketEvents.removesignatureFromUser, ([{ id }]) =>
        this.signature$.next({ id, sign: 'false' }),
      ),
      this.on(SocketEvents.updateMessageTags, ([update]) => {
        if (update) this.tagUpdate$.next(update);
      }),
      // The word that ends the typing is lost with the connection.
      this.socket.socketStatusUpdated.subscribe(() => this.typing.set(false)),
      this.shared.messageDeleteRestore.subscribe(([status]) => {
        const { chatroomId, messageId } = (status ?? {}) as DeleteStatus;
        if (isHere(chatroomId) && messageId) this.deleteStatus$.next(messageId);
      }),
      this.sender.acknowledged$.subscribe((acknowledgement) => {
        if (isHere(acknowledgement.chatroomId)) this.acknowledged$.next(acknowledgement);
      }),
      this.sender.queueChanged$.subscribe((change) => {
        if (isHere(change.chatroomId)) this.queueChanged$.next(change);
      }),
      this.sender.roomJoined$.subscribe((join) => {
        if (isHere(join.roomId)) (join.accepted ? this.joined$ : this.refused$).next();
      }),
    ];
    subscriptions.forEach((subscription) => listening.add(subscription));
    this.sender.enterRoom(roomId, component);
  }

  leaveChatRoom(): void {
    if (!this.joined) return;
    this.joined.listening.unsubscribe();
    this.sender.leaveRoom(this.joined.roomId);
    this.joined = undefined;
    this.typing.set(false);
  }

  /** A new socket starts without listeners, so each change of the connection subscribes anew. */
  private on<Name extends ServerEvent>(name: Name, hear: (args: ServerEvents[Name]) => void) {
    return this.socket.socketStatusUpdated
      .pipe(
        startWith(undefined),
        switchMap(() => this.socket.subscribeEvent(name)),
      )
      .subscribe(hear);
  }
}
