import { Subject, filter, firstValueFrom, of, startWith, timeout } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { SocketEvents } from '../../core/constants/socket-events';
import { SocketService } from '../../core/socket/socket-service';
import { ChatMessagePayload, JoinRecord } from './message.records';

type Answer = { status?: unknown } | undefined;

/** After so long without any answer, a room no longer holds up the others. */
export const answerTimeoutMs = 15_000;

type JoinState = 'joining' | 'joined' | 'refused';

/**
 * What the server knows of this client from one confirmation to the next disconnect: the rooms that
 * it is in, and the messages that it has emitted. Once ended it emits nothing, because the socket
 * would keep that and send it ahead of everything else on the next connection.
 */
export class RoomConnection {
  /** The room that events without a room id are taken to mean. */
  lastJoined?: number;
  hasEnded = false;

  private readonly joins = new Map<number, { state: JoinState }>();
  /** The rooms of the messages that wait for an answer, by local id. */
  private readonly emitted = new Map<string, number>();
  private readonly progress = new Subject<void>();

  constructor(
    private readonly socket: SocketService,
    private readonly joinAnswered: (roomId: number, accepted: boolean) => void,
  ) {}

  stateOf(roomId: number): JoinState | undefined {
    return this.joins.get(roomId)?.state;
  }

  join(record: JoinRecord): void {
    if (this.hasEnded) return;
    const roomId = Number(record.room);
    const join = { state: 'joining' as JoinState };
    this.joins.set(roomId, join);
    this.lastJoined = roomId;
    this.socket.emitEvent(SocketEvents.joinToChatroom, record, (answer) => {
      if (this.joins.get(roomId) !== join) return;
      join.state = answer === AppConstants.trueAsString ? 'joined' : 'refused';
      this.joinAnswered(roomId, join.state === 'joined');
      this.progress.next();
    });
  }

  leave(roomId: number): void {
    const state = this.stateOf(roomId);
    this.joins.delete(roomId);
    if (state && state !== 'refused') this.socket.emitEvent(SocketEvents.leaveChatRoom, roomId);
  }

  hasEmitted(id: string): boolean {
    return this.emitted.has(id);
  }

  isAwaiting(roomId: number): boolean {
    return [...this.emitted.values()].includes(roomId);
  }

  emit(payload: ChatMessagePayload, answered: (answer: Answer) => void): void {
    this.emitted.set(payload.id, Number(payload.chatroomId));
    this.socket.emitEvent(SocketEvents.userMessagetoServer, payload, answered);
  }

  settle(id: string): void {
    this.emitted.delete(id);
    this.progress.next();
  }

  /** What got no answer goes out again, ahead of the room's next message. */
  forgetUnanswered(roomId: number): void {
    for (const [id, room] of this.emitted) {
      if (room === roomId) this.emitted.delete(id);
    }
  }

  /** Also ends with the connection, and when the server stays silent. */
  async until(isDone: () => boolean): Promise<void> {
    const done = this.progress.pipe(
      startWith(undefined),
      timeout({ each: answerTimeoutMs, with: () => of() }),
      filter(isDone),
    );
    await firstValueFrom(done, { defaultValue: undefined });
  }

  end(): void {
    this.hasEnded = true;
    this.joins.clear();
    this.progress.complete();
  }
}
