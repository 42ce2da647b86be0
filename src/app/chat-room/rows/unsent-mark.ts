/*
 * Shows that a message was not sent, with the problem if one is given, and lets its writer retry
 * or delete it. Both buttons pass the room and the message's id to MessageSender; the row itself
 * is not changed here.
 */
import { Component, inject, input } from '@angular/core';
import { Questions } from '../../core/ui/questions';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { MessageCenterService, MessageSender } from '../../message-center';
import type { ChatMessage } from '../chat-records';

/** Below a message that the server would not take: it goes no further without its writer. */
@Component({
  selector: 'app-unsent-mark',
  imports: [TranslatePipe],
  template: `
    <span>{{ 'LABELS.NOT_SENT' | translate }}</span>
    @if (row().problem; as problem) {
      <p [innerHTML]="problem"></p>
    }
    <div>
      <button type="button" (click)="tryAgain()">{{ 'BUTTONS.RETRY' | translate }}</button>
      <button type="button" (click)="discard()">{{ 'BUTTONS.DELETE' | translate }}</button>
    </div>
  `,
  styleUrl: './unsent-mark.scss',
})
export class UnsentMark {
  readonly row = input.required<ChatMessage>();
  readonly roomId = input.required<number>();

  private readonly questions = inject(Questions);
  private readonly messageCenterService = inject(MessageCenterService);
  private readonly sender = inject(MessageSender);

  protected tryAgain(): void {
    const { id, message } = this.row();
    // The text is checked before each retry; if it is refused, the sender is not called and the
    // message stays unsent.
    if (this.messageCenterService.takesText(message)) this.sender.tryAgain(this.roomId(), id);
  }

  protected async discard(): Promise<void> {
    // Read before the question is asked, so the answer applies to this message even if the input
    // changes meanwhile.
    const { id } = this.row();
    const isSure = await this.questions.ask({
      message: 'MESSAGES.DELETE_UNSENT_MESSAGE',
      deed: 'BUTTONS.DELETE',
    });
    // Without a clear yes the message stays where it is.
    if (isSure) this.sender.discard(this.roomId(), id);
  }
}
