/*
 * Collects the delivery lists and the deletion history of a message and opens the dialog with
 * them. For a message of somebody else the dialog opens without any request. For one of the user's
 * own the two are fetched one after the other, and if either brings nothing, or the page was left
 * meanwhile, no dialog appears.
 */
import { Injectable, inject } from '@angular/core';
import { map } from 'rxjs';
import { DeliveryStatus } from '../../core/constants/chat-enumerations';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Pages } from '../../core/helpers/pages';
import { awaited } from '../../core/http/awaited';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import type { ChatMessage, DeleteUndoEntry } from '../chat-records';
import { Room } from '../page/room';
import { DeliveryList, DeliveryLists } from '../receipts/delivery-lists';

/** Gathers what is known about a message, and shows it. */
@Injectable()
export class MessageInfo {
  private readonly deliveries = inject(DeliveryLists);
  private readonly failures = inject(Failures);
  private readonly graphql = inject(PeopleGraphqlService);
  private readonly modals = inject(Modals);
  private readonly pages = inject(Pages);
  private readonly room = inject(Room);

  readonly infoModal = oneAtATime(async (row: ChatMessage) => {
    if (row.userid !== this.room.currentUser) return this.presentInfoModal(row);
    // Taken before the first wait, so that `isLeft` later speaks of the page on which the user
    // asked.
    const page = this.pages.current;
    const lists = await this.failures.answerOf(
      this.deliveries.getMessageDeliveredUsers({
        messageId: row.id,
        deliveryStatus: DeliveryStatus.ALL,
      }),
    );
    if (!lists) return;
    // A row without entries saves the request. Its empty array passes the check below, while
    // undefined, which stands for no answer, stops there.
    const deleteUndoHistory = row.deleteUndoHistory?.length
      ? await this.getMessageHistory(row)
      : [];
    if (!deleteUndoHistory || page.isLeft()) return;
    // The full history goes into a copy; the row in the list stays as it is.
    await this.presentInfoModal({ ...row, deleteUndoHistory }, lists);
  });

  /** A row may carry only the last of its entries. */
  private async getMessageHistory({ id }: ChatMessage): Promise<DeleteUndoEntry[] | undefined> {
    return this.failures.answerOf(
      this.graphql
        .getMessageDeleteUndoHistory<DeleteUndoEntry>({ messageId: Number(id) }, awaited)
        .pipe(map(({ data }) => data.getDeleteUndoHistoryByMessageId?.deleteUndoHistory ?? [])),
    );
  }

  private async presentInfoModal(message: ChatMessage, lists?: DeliveryList): Promise<void> {
    // For somebody else's message `lists` is undefined, and spreading that adds nothing, so the
    // dialog keeps its defaults.
    await this.modals.show({
      component: import('./message-info-modal').then((m) => m.MessageInfoModal),
      componentProps: { message, isSentChat: message.userid === this.room.currentUser, ...lists },
      label: 'BUTTONS.MESSAGE_INFO',
    });
  }
}
