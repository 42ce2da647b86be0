import { Injectable, computed, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { MessagePriority } from '../../core/constants/app-constants';
import { isAtDesk } from '../../core/helpers/at-desk';
import { TextService } from '../../core/ui/text-service';
import { MessageCenterService } from '../../message-center';
import type { AttachmentPreview } from '../attachments/attached-files';
import { RoomPush } from '../attachments/room-push';
import type { ChatMessage, ChatMessageRecord } from '../chat-records';
import type { EmojiEntry } from '../emoji/emoji-choice';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';
import { Urgency } from '../reply-window/urgency';
import { begunMessage } from './begun-message';
import {
  formatMessage,
  getMentionedUsers,
  getRepliedTo,
  isBlankMessage,
  replyQuote,
  withEmoji,
} from './composer-markup';
import { RoomDrafts } from './room-drafts';

/** The next message: what can be done with the room's draft. */
@Injectable()
export class Draft {
  private readonly history = inject(RoomHistory);
  private readonly members = inject(RoomMembers);
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly urgency = inject(Urgency);
  private readonly room = inject(Room);
  private readonly push = inject(RoomPush);
  private readonly texts = inject(TextService);
  private readonly draft = inject(RoomDrafts).of(this.room.roomId);

  /** The markup of the box. */
  readonly message = this.draft.message;
  readonly messagePriority = this.draft.priority;
  /** Something was put in at the end, behind which the user will want to write. */
  readonly added$ = new Subject<void>();
  /** Something was chosen beside the text, in which the user will want to write on. */
  readonly resumed$ = new Subject<void>();

  private readonly hasContent = computed(() => this.draft.hasContent());
  private readonly begun = begunMessage(this.hasContent);
  readonly isBegun = this.begun.asReadonly();

  write(message: string): void {
    this.draft.write({ message });
  }

  setPriority(priority: MessagePriority): void {
    this.draft.write({ priority });
  }

  replyMessage(row: ChatMessage): void {
    const quote = replyQuote(row, this.texts.translate('BUTTONS.REMOVE_QUOTE'));
    this.write((isBlankMessage(this.message()) ? '' : this.message()) + quote);
    this.added$.next();
  }

  setMessage({ emoji }: EmojiEntry): void {
    this.write(withEmoji(this.message(), emoji));
    // A phone would open its keyboard over the emojis.
    if (isAtDesk()) this.added$.next();
  }

  /**
   * Who has chosen something for the message at a desk types on, and the button that was used would
   * take each space as a tap. A phone would open its keyboard over what is shown.
   */
  goOnWriting(): void {
    if (isAtDesk()) this.resumed$.next();
  }

  /** A photo is being taken, which is nowhere yet and needs the box when it comes. */
  awaitFile(): void {
    this.begun.set(true);
  }

  /** The box was left, or no photo comes. An empty one holds nothing that was begun. */
  leave(): void {
    this.begun.set(this.hasContent());
  }

  sendMessage(): void {
    const composed = isBlankMessage(this.message()) ? '' : this.message();
    const text = formatMessage(composed);
    // It stays in the box, to be shortened.
    if (!this.messageCenterService.takesText(text)) return;
    const priority = this.messagePriority();
    const files = this.draft.files();
    this.draft.write({ message: '', priority: MessagePriority.NORMAL });
    this.draft.files.set([]);
    this.begun.set(false);

    if (files.length > 0) this.sendFiles(files, text, priority);
    else if (composed) this.sendText(text, priority);
  }

  private sendFiles(
    files: readonly AttachmentPreview[],
    comment: string,
    priorityId: MessagePriority,
  ): void {
    const push = this.push.messageRequest(priorityId);
    const row = this.messageCenterService.sendFiles(
      { chatroomId: this.room.roomId, files, comment, priorityId, push },
      this.room.selectedMessageData(),
      this.history.chatMessages() ?? [],
    );
    if (row) this.show(row);
  }

  private sendText(text: string, priority: MessagePriority): void {
    const { room } = this;
    const rows = this.history.chatMessages() ?? [];
    const withNew = this.messageCenterService.sendMessage(
      text,
      room.roomId,
      priority,
      room.selectedMessageData(),
      rows,
      {
        patientSiteId: this.members.patientSiteId(),
        selectedTenantId: this.history.getLastMessage()?.tenantid?.toString(),
        title: room.title(),
        messageGroupId: room.messageGroupId(),
        baseId: room.baseId(),
        messageType: room.messageType(),
        doubleVerificationStatus: this.urgency.showDoubleVerificationStatus(),
      },
      getMentionedUsers(text),
      getRepliedTo(text),
    );
    withNew.slice(rows.length).forEach((row) => this.show(row));
  }

  private show(row: ChatMessageRecord & { uniqueId?: string }): void {
    this.history.add(row);
    this.urgency.noteSent(row.uniqueId);
  }
}
