import { Injectable, inject, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { MessagePriority } from '../../core/constants/chat-enumerations';
import { TextService } from '../../core/ui/text-service';
import { MessageCenterService } from '../../message-center';
import { AttachedFiles } from '../attachments/attached-files';
import { RoomUploads } from '../attachments/room-uploads';
import type { ChatMessage } from '../chat-records';
import type { EmojiEntry } from '../emoji/emoji-choice';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';
import { ReplyWindow } from '../reply-window/reply-window';
import {
  formatMessage,
  getMentionedUsers,
  getRepliedTo,
  isBlankMessage,
  replyQuote,
  withEmoji,
} from './composer-markup';

/** The next message. It belongs to the page, so it outlasts whatever hides the composer meanwhile. */
@Injectable()
export class Draft {
  private readonly files = inject(AttachedFiles);
  private readonly history = inject(RoomHistory);
  private readonly members = inject(RoomMembers);
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly replyWindow = inject(ReplyWindow);
  private readonly room = inject(Room);
  private readonly texts = inject(TextService);
  private readonly uploads = inject(RoomUploads);

  /** The markup of the box. */
  readonly message = signal('');
  readonly messagePriority = signal<MessagePriority>(MessagePriority.NORMAL);
  /** A quote was added, below which the user will want to write. */
  readonly quoted$ = new Subject<void>();

  replyMessage(row: ChatMessage): void {
    const quote = replyQuote(row, this.texts.translate('BUTTONS.REMOVE_QUOTE'));
    this.message.update((message) => (isBlankMessage(message) ? '' : message) + quote);
    this.quoted$.next();
  }

  setMessage({ emoji }: EmojiEntry): void {
    this.message.update((message) => withEmoji(message, emoji));
  }

  sendMessage(): void {
    const composed = isBlankMessage(this.message()) ? '' : this.message();
    const priority = this.messagePriority();
    const files = this.files.takeAll();
    this.message.set('');
    this.messagePriority.set(MessagePriority.NORMAL);

    if (files.length > 0) {
      const onFailure = () => this.message.update((typedSince) => composed + typedSince);
      this.uploads.send({ files, comment: formatMessage(composed), priority, onFailure });
    } else if (composed) {
      this.sendText(formatMessage(composed), priority);
    }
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
        doubleVerificationStatus: this.replyWindow.showDoubleVerificationStatus(),
      },
      getMentionedUsers(text),
      getRepliedTo(text),
    );
    this.history.add(...withNew.slice(rows.length));
  }
}
