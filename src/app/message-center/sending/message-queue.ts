import { Service, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import type { Id } from '../../core/helpers/ids';
import { SharedService } from '../../core/state/shared-service';
import { UnsavedInput } from '../../core/unsent/unsaved-input';
import { messageStores, readUnsent } from '../../core/unsent/unsent-messages';
import { ChatMessagePayload, PendingUpload } from './message.records';

/** Each room's entries by its id, oldest first. No room has an empty list. */
export type FailedMessages = Record<string, ChatMessagePayload[]>;

/**
 * The messages that the server has not acknowledged yet. Other tabs write the local store too, so
 * nothing is cached, and each store is changed entry by entry as it is at that moment.
 */
@Service()
export class MessageQueue {
  private readonly shared = inject(SharedService);

  /** What no store has room for. It is sent all the same, unless the page is closed first. */
  private readonly inPage = this.shared.ofSession<FailedMessages>({});

  private readonly removed = new Subject<ChatMessagePayload>();
  /** What has been sent or deleted. */
  readonly removed$ = this.removed.asObservable();

  constructor() {
    inject(UnsavedInput).holdAtReload(() => Object.keys(this.inPage()).length > 0);
  }

  /** Only the signed-in user's: a session may end without the sign-out that empties the stores. */
  failedMessagesAll(): FailedMessages {
    const userId = String(this.shared.userData()?.userId);
    const seen = new Set<string>();
    const all: FailedMessages = {};
    for (const queue of [...messageStores().map(read), this.inPage()]) {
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

  /** What can be sent: without the entries that the server won't take, or whose files it lacks. */
  waiting(): FailedMessages {
    const rooms = Object.entries(this.failedMessagesAll()).map(
      ([roomId, entries]) =>
        [roomId, entries.filter(({ failed, upload }) => !failed && !upload)] as const,
    );
    return Object.fromEntries(rooms.filter(([, entries]) => entries.length > 0));
  }

  /** Those whose files are to be taken to the server, oldest first in each room. */
  uploading(): ChatMessagePayload[] {
    return Object.values(this.failedMessagesAll())
      .flat()
      .filter(({ failed, upload }) => !failed && upload);
  }

  addToFailedMessages(payloads: readonly ChatMessagePayload[], roomId: Id): void {
    const add = (queue: FailedMessages) =>
      withRoom(queue, roomId, [...(queue[roomId] ?? []), ...payloads]);
    // Behind one in the page, a stored one would be sent first. Files hold up no other message.
    const stored = this.inPage()[roomId]?.some(({ upload }) => !upload)
      ? []
      : messageStores().filter((store) => setFailedMessagesToLocal(store, add(read(store))));
    if (!stored.length) this.inPage.update(add);
  }

  /** For a message whose files no other page could find. */
  keepInPage(roomId: Id, id: string): void {
    const entry = this.entriesOf(roomId).find((one) => one.id === id && one.upload);
    if (!entry) return;
    this.takeOut(roomId, id);
    this.inPage.update((queue) => withRoom(queue, roomId, [...(queue[roomId] ?? []), entry]));
  }

  /** False when it is not in the queue any more. */
  removeFailedMessage(roomId: Id, id: string): boolean {
    const entry = this.takeOut(roomId, id);
    if (entry) this.removed.next(entry);
    return !!entry;
  }

  /** For a message that goes back into the queue. */
  takeOut(roomId: Id, id: string): ChatMessagePayload | undefined {
    return this.replace(roomId, id, () => []);
  }

  /** False when it is not in the queue any more. */
  setFailed(roomId: Id, id: string, failed: boolean, problem?: string): boolean {
    return !!this.replace(roomId, id, (entry) => [{ ...entry, failed, problem }]);
  }

  /** Its notification then goes out at once, also when another page sends it. */
  makeUrgent(roomId: Id, id: string): ChatMessagePayload | undefined {
    return this.replace(roomId, id, ({ upload, ...entry }) => [
      {
        ...entry,
        doubleVerificationStatus: AppConstants.defaultDoubleVerifyStatus,
        ...(upload && { upload: { ...upload, push: urgent(upload.push) } }),
      },
    ]);
  }

  private replace(
    roomId: Id,
    id: string,
    change: (entry: ChatMessagePayload) => ChatMessagePayload[],
  ): ChatMessagePayload | undefined {
    const find = (queue: FailedMessages) => queue[roomId]?.find((entry) => entry.id === id);
    const changed = (queue: FailedMessages) =>
      withRoom(
        queue,
        roomId,
        queue[roomId].flatMap((entry) => (entry.id === id ? change(entry) : [entry])),
      );
    let found = find(this.inPage());
    if (found) this.inPage.update(changed);
    for (const store of messageStores()) {
      const queue = read(store);
      const entry = find(queue);
      if (!entry) continue;
      found ??= entry;
      setFailedMessagesToLocal(store, changed(queue));
    }
    return found;
  }
}

function urgent(push: PendingUpload['push']): PendingUpload['push'] {
  const [room, message, notification, source] = push;
  const showDoubleVerificationStatus = Number(AppConstants.configFalse);
  return [room, message, { ...notification, showDoubleVerificationStatus }, source];
}

const read = (store: Storage): FailedMessages => readUnsent(store);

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
