/*
 * Holds which threads are ticked, and pins, archives or marks them as read together. Only room ids
 * are stored, and the selected rows are looked up in InboxList when needed, so they are current.
 * Each action sends the ids, stops without a usable reply, and changes the list only after
 * success. A failed action leaves the selection in place, so it can be tried again.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { isPresent } from '../../core/helpers/blank';
import { toNumberArray } from '../../core/helpers/lists';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { InboxThread } from '../store/inbox.records';
import { unreadOf } from '../store/thread-changes';
import { inboxArchiveRequest } from './archive-requests';
import { InboxList } from './inbox-list';
import { ThreadApi } from './thread-api';
import { afterReading, unreadHeader, unreadIn } from './thread-rules';

const roomIdsOf = (threads: readonly InboxThread[]) =>
  threads.map(({ chatroomId }) => Number(chatroomId));

/** Selection mode, and what is done to several threads at once. */
@Injectable()
export class ThreadSelection {
  private readonly api = inject(ThreadApi);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly list = inject(InboxList);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);

  /** Kept beside the rows, which events and refreshes replace. Unset while the mode is off. */
  private readonly ids = signal<readonly number[] | undefined>(undefined);

  /**
   * An empty array still means on, with nothing ticked yet. Only undefined means off.
   */
  readonly isOn = computed(() => this.ids() !== undefined);
  /**
   * Follows the order of the list, and leaves out ids whose rows are no longer loaded.
   */
  readonly selected = computed(() => this.list.rows().filter((thread) => this.has(thread)));
  readonly isPinnedSelected = computed(() => this.selected().some((one) => one.pinnedStatus));
  /**
   * The first test keeps an empty list from counting as fully selected, since 0 equals 0.
   */
  readonly isAllSelected = computed(
    () => this.selected().length > 0 && this.selected().length === this.list.rows().length,
  );

  has({ chatroomId }: InboxThread): boolean {
    return this.ids()?.includes(Number(chatroomId)) ?? false;
  }

  /**
   * Turns the mode on if it was off, even when called without threads, and adds to the ids already
   * there. The archive has no selection mode, so there it does nothing.
   */
  start(...threads: InboxThread[]): void {
    if (!this.list.isArchived) this.ids.update((ids = []) => [...ids, ...roomIdsOf(threads)]);
  }

  toggle(thread: InboxThread): void {
    // Starting is also how a tick is set, so toggling turns the mode on when it was off. Removing
    // the last tick leaves an empty array, and the mode stays on.
    if (!this.has(thread)) this.start(thread);
    else this.ids.update((ids) => ids?.filter((id) => id !== Number(thread.chatroomId)));
  }

  selectAllCheckboxes(checked: boolean): void {
    // Clearing all ticks keeps the mode on. Leaving it takes cancelMultiSelect().
    this.ids.set(checked ? roomIdsOf(this.list.rows()) : []);
  }

  cancelMultiSelect(): void {
    this.ids.set(undefined);
  }

  multiplePinOrUnpin(): Promise<void> {
    // A single pinned thread among the selected ones decides for all: with one pinned and two not,
    // everything is unpinned.
    return this.updatePinStatus(this.isPinnedSelected() ? 'unpin' : 'pin', this.selected());
  }

  readonly updatePinStatus = oneAtATime(
    async (action: 'pin' | 'unpin', threads: readonly InboxThread[]) => {
      // With no threads this is false and nothing is sent. A call that brings no reply stops here
      // too, without a message from this method.
      const reply = threads.length > 0 && (await this.api.pin(action, roomIdsOf(threads)));
      if (!reply) return;
      if (!reply.status) return this.failures.show();
      this.finish(
        action === 'pin' ? 'MESSAGES.MESSAGE_PIN_SUCCESS' : 'MESSAGES.MESSAGE_UNPIN_SUCCESS',
      );
    },
  );

  readonly multipleArchive = oneAtATime(async () => {
    // Taken once, before the question, so what is archived is what the user was asked about, even
    // if rows change meanwhile.
    const threads = this.selected();
    if (!(await this.mayArchive(threads))) return;
    const request = inboxArchiveRequest(threads, this.shared.userData() ?? {});
    const reply = threads.length > 0 && (await this.api.archiveAll(request));
    if (!reply) return;
    if (reply.status !== 1) return this.failures.show();
    // The store keeps its own rows while a filter is on.
    roomIdsOf(threads).forEach((id) => this.list.remove(id));
    this.finish('MESSAGES.MESSAGE_ARCHIVED_SUCCESS');
  });

  /** The selected threads, or without any all that are loaded. */
  readonly markAsRead = oneAtATime(async () => {
    const threads = this.selected().length > 0 ? this.selected() : this.list.rows();
    // Threads already read are not sent. If none is left, a notice appears and the mode stays on.
    const roomIds = roomIdsOf(threads.filter((thread) => thread.hasUnreadMessages));
    if (roomIds.length === 0) {
      const message = 'MESSAGES.NO_UNREAD_MESSAGES_SELECTED';
      return this.common.showToast({ message, color: 'warning' });
    }
    const reply = await this.api.markAsRead(roomIds);
    if (!reply) return;
    if (!reply.status) return this.failures.show();
    // Goes by the rooms the reply names, not those requested, so a room it omits keeps its unread
    // state.
    for (const id of toNumberArray(reply.chatroomIds)) {
      // Looked up after the reply, so the count taken off is the row's present one. A row that has
      // left the list is skipped.
      const thread = this.list.find(id);
      if (!thread) continue;
      this.list.uncount(unreadOf(thread));
      this.list.change(id, afterReading);
    }
    const count = reply.counts?.messages;
    // A total in the reply replaces the shared count. Without one, the count stays as it is.
    if (isPresent(count)) this.shared.messageCount.set(Number(count));
    // The rows have been changed in place, so unlike finish() this ends the mode without loading
    // the list again.
    this.cancelMultiSelect();
  });

  /**
   * Asks only if something is unread. Declining stops the archiving, and so does a message that
   * arrives while the question is open.
   */
  private async mayArchive(threads: readonly InboxThread[]): Promise<boolean> {
    const count = unreadIn(threads);
    if (!count) return true;
    const isSure = await this.questions.ask({
      ...unreadHeader(threads),
      message: 'MESSAGES.GOING_TO_ARCHIVE_SELECTED',
      deed: 'BUTTONS.ARCHIVE',
    });
    if (!isSure) return false;
    // Counts again on the current rows. Going from 3 unread to 4 stops the archiving with a
    // notice, while 3 or fewer lets it go on. Rows that have left the list come as undefined,
    // which unreadIn accepts.
    const hasNews = unreadIn(threads.map(({ chatroomId }) => this.list.find(chatroomId))) > count;
    if (hasNews) this.common.showMessage('MESSAGES.MESSAGE_CAME_MEANWHILE');
    return !hasNews;
  }

  /**
   * Shared ending of pinning and archiving. The reload brings the rows in line with what the
   * server now holds.
   */
  private finish(message: string): void {
    this.cancelMultiSelect();
    this.common.showMessage(message);
    this.list.loadAllMessages();
  }
}
