import { Service, inject } from '@angular/core';
import { storageKeys } from '../../core/constants/storage-keys';
import type { Id } from '../../core/helpers/ids';
import { SharedService } from '../../core/state/shared-service';
import { messageStores, readWaiting } from '../../core/storage/waiting-messages';
import { ChatMessagePayload } from './message.records';

/** Each room's entries by its id, oldest first. No room has an empty list. */
export type FailedMessages = Record<string, ChatMessagePayload[]>;

/**
 * The messages that the server has not acknowledged yet. Other tabs write the local store too, so
 * nothing is cached, and each store is changed entry by entry as it is at that moment.
 */
@Service()
export class MessageQueue {
  private readonly shared = inject(SharedService);

  /** What no store had room for. It is sent all the same, unless the page is closed first. */
  private readonly unsaved = this.shared.ofSession<FailedMessages>({});

  /** Only the signed-in user's: a session may end without the sign-out that empties the stores. */
  failedMessagesAll(): FailedMessages {
    const userId = String(this.shared.userData()?.userId);
    const seen = new Set<string>();
    const all: FailedMessages = {};
    for (const queue of [...messageStores().map(read), this.unsaved()]) {
      for (const [roomId, entries] of Object.entries(queue)) {
        for (const entry of entries) {
          if (String(entry.userId) !== userId || seen.has(entry.id)) continue;
          seen.add(entry.id);
          (all[roomId] ??= []).push(entry);
        }
      }
    }
    return all;
  }

  count(): number {
    return Object.values(this.failedMessagesAll()).flat().length;
  }

  entriesOf(roomId: Id): ChatMessagePayload[] {
    return this.failedMessagesAll()[roomId] ?? [];
  }

  /** What is sent by itself: without the entries that the server won't take. */
  waiting(): FailedMessages {
    const rooms = Object.entries(this.failedMessagesAll()).map(
      ([roomId, entries]) => [roomId, entries.filter(({ failed }) => !failed)] as const,
    );
    return Object.fromEntries(rooms.filter(([, entries]) => entries.length > 0));
  }

  addToFailedMessages(payloads: readonly ChatMessagePayload[], roomId: Id): void {
    const add = (queue: FailedMessages) =>
      withRoom(queue, roomId, [...(queue[roomId] ?? []), ...payloads]);
    // Behind an unsaved entry, a saved one would be sent first.
    const saved = this.unsaved()[roomId]
      ? []
      : messageStores().filter((store) => setFailedMessagesToLocal(store, add(read(store))));
    if (!saved.length) this.unsaved.update(add);
  }

  removeFailedMessage(roomId: Id, id: string): void {
    this.replace(roomId, id, () => []);
  }

  /** False when it is not in the queue any more. */
  setFailed(roomId: Id, id: string, failed: boolean): boolean {
    return this.replace(roomId, id, (entry) => [{ ...entry, failed }]);
  }

  private replace(
    roomId: Id,
    id: string,
    change: (entry: ChatMessagePayload) => ChatMessagePayload[],
  ): boolean {
    const has = (queue: FailedMessages) => !!queue[roomId]?.some((entry) => entry.id === id);
    const changed = (queue: FailedMessages) =>
      withRoom(
        queue,
        roomId,
        queue[roomId].flatMap((entry) => (entry.id === id ? change(entry) : [entry])),
      );
    let isFound = has(this.unsaved());
    if (isFound) this.unsaved.update(changed);
    for (const store of messageStores()) {
      const queue = read(store);
      if (!has(queue)) continue;
      isFound = true;
      setFailedMessagesToLocal(store, changed(queue));
    }
    return isFound;
  }
}

const read = (store: Storage): FailedMessages => readWaiting(store);

/** False when the store is full. */
function setFailedMessagesToLocal(store: Storage, queue: FailedMessages): boolean {
  try {
    store.setItem(storageKeys.failedMessages, JSON.stringify(queue));
    return true;
  } catch {
    return false;
  }
}

function withRoom(queue: FailedMessages, roomId: Id, entries: ChatMessagePayload[]) {
  const changed = { ...queue, [roomId]: entries };
  if (!entries.length) delete changed[roomId];
  return changed;
}
