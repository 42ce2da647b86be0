import { Component, computed, inject } from '@angular/core';
import { first } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { MessageSender } from '../../message-center';
import { RoomPush } from '../attachments/room-push';
import { isMessageSending } from '../chat-message';
import { RoomHistory } from '../history/room-history';
import { Room } from '../page/room';
import { Urgency } from './urgency';

const { configFalse: urgent, configTrue: notUrgent } = AppConstants;

/** The second of two quick taps comes within this time. It must not take the first one back. */
const secondTapMs = 400;

/**
 * What a patient has said of her message holds for all that follow until the branch opens. So it stays
 * in sight, and can be changed when something happens.
 */
@Component({
  selector: 'app-urgency-answer',
  imports: [TranslatePipe],
  template: `
    @if (urgency.isUrgencyAnswered()) {
      <p>
        <span role="status">
          {{ (canWait() ? 'MESSAGES.STAFF_READ_LATER' : 'MESSAGES.STAFF_ARE_ALERTED') | translate }}
        </span>
        <button type="button" (mousedown)="$event.preventDefault()" (click)="change()">
          {{
            (canWait()
              ? 'BUTTONS.DOUBLE_VERIFICATION_URGENT'
              : 'BUTTONS.DOUBLE_VERIFICATION_NOT_URGENT'
            ) | translate
          }}
        </button>
      </p>
    }
  `,
  styles: `
    @use 'control-styles' as control;

    :host {
      display: block;
    }
    p {
      display: flex;
      align-items: center;
      margin: 0;
      padding-left: 16px;
      color: var(--vorabel-text-secondary);
      font-size: 0.875rem;
    }
    button {
      @include control.button;
      flex: none;
    }
  `,
})
export class UrgencyAnswer {
  private readonly history = inject(RoomHistory);
  private readonly push = inject(RoomPush);
  private readonly room = inject(Room);
  private readonly sender = inject(MessageSender);
  protected readonly urgency = inject(Urgency);

  protected readonly canWait = computed(() => this.urgency.showDoubleVerificationStatus() > 0);

  protected readonly change = oneAtATime(async () => {
    const isUrgent = this.canWait();
    this.urgency.setDoubleVerificationStatus(isUrgent ? urgent : notUrgent);
    if (isUrgent) this.alertStaff();
    await new Promise((end) => setTimeout(end, secondTapMs));
  });

  /** Nobody was alerted to what she has written before, whoever has written since. */
  private alertStaff(): void {
    const unheard = this.urgency.takeUnheard();
    if (!unheard) return;
    const tell = () => this.push.tellOfMessage();
    const row = this.history.chatMessages()?.find(({ uniqueId }) => uniqueId === unheard);
    if (!row || !isMessageSending(row.id)) return tell();
    if (this.sender.makeUrgent(this.room.roomId, unheard)) return;
    this.sender.acknowledged$.pipe(first(({ uniqueId }) => uniqueId === unheard)).subscribe(tell);
  }
}
