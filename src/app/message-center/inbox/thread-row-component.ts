import { Component, computed, inject, input, output } from '@angular/core';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AvatarDirective } from '../../shared-ui/avatar/avatar-directive';
import { ParseMessageToHtmlDirective } from '../../shared-ui/message-preview/parse-message-to-html-directive';
import { OutOfOfficeStatusDirective } from '../../shared-ui/out-of-office-status/out-of-office-status-directive';
import { ShortDateTimeDirective } from '../../shared-ui/pipes/short-date-time';
import { UnicodeConvertPipe } from '../../shared-ui/pipes/unicode-convert-pipe';
import { InboxThread } from '../store/inbox.records';
import { RowContext, threadRowView } from './thread-row-view';

/**
 * A thread, or a reply to a masked message, as one large button. Controls between its tags go below
 * its lines.
 */
@Component({
  selector: 'app-thread-row',
  imports: [
    ShortDateTimeDirective,
    AvatarDirective,
    OutOfOfficeStatusDirective,
    ParseMessageToHtmlDirective,
    TranslatePipe,
    UnicodeConvertPipe,
  ],
  templateUrl: './thread-row-component.html',
  styleUrl: './thread-row-component.scss',
  host: { '[class.unread]': 'view().isUnread', '[class.reply]': 'isReply()' },
})
export class ThreadRowComponent {
  readonly thread = input.required<InboxThread>();
  readonly context = input.required<RowContext>();
  readonly isReply = input(false);
  readonly opened = output<void>();

  private readonly texts = inject(TextService);

  protected readonly view = computed(() =>
    threadRowView(this.texts, this.thread(), this.context(), this.isReply()),
  );
  /** A chat shows whoever wrote last, and without a record the sign of the one before would stay. */
  protected readonly oooInfo = computed(() => this.thread().oooInfo ?? { isOutOfOffice: false });
}
