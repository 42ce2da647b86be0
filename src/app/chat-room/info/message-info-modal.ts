/*
 * A dialog that derives its content from signal inputs: cards of people with a formatted time
 * each, and the deletions of the message as lines of text. `isSentChat` chooses between one card
 * for the sender and two for readers and recipients. Both results are computed, so a changed input
 * is enough to renew them.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { timeOutline } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { formatDate } from '../../core/helpers/dates';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { AvatarDirective } from '../../shared-ui/avatar/avatar-directive';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import type { ChatMessage } from '../chat-records';
import { MessageText } from '../markup/message-text';
import type { MessageDeliveryUser } from '../receipts/delivery-lists';
import { historyLines } from './history-lines';

/**
 * The fields that `line` needs from either a message or a delivery user, so that both can be
 * passed to it.
 */
type Person = Pick<MessageDeliveryUser, 'avatar' | 'userType'> & { displayName?: string };

/** Who got and read a message of the user's own, or who sent another; and when it was deleted. */
@Component({
  selector: 'app-message-info-modal',
  imports: [AvatarDirective, HeaderPlainComponent, IonContent, IonIcon, MessageText, TranslatePipe],
  templateUrl: './message-info-modal.html',
  styleUrl: './message-info-modal.scss',
})
export class MessageInfoModal {
  readonly message = input.required<ChatMessage>();
  readonly isSentChat = input(false);
  /**
   * With the empty defaults, a sent message without lists still gets its two cards, each with a
   * count of 0.
   */
  readonly deliveredUsers = input<readonly MessageDeliveryUser[]>([]);
  readonly readUsers = input<readonly MessageDeliveryUser[]>([]);

  private readonly modals = inject(Modals);
  private readonly texts = inject(TextService);

  protected readonly cards = computed(() => {
    const { texts } = this;
    const message = this.message();
    if (!this.isSentChat()) {
      return [{ title: texts.translate('LABELS.SENT_BY'), lines: [line(message, message.sent)] }];
    }
    const [read, delivered] = [this.readUsers(), this.deliveredUsers()];
    return [
      {
        title: texts.translate('LABELS.READ_BY', { readBy: read.length }),
        lines: read.map((user) => line(user, user.readTime)),
      },
      {
        title: texts.translate('LABELS.DELIVERED_TO', { deliveredTo: delivered.length }),
        lines: delivered.map((user) => line(user, user.deliveryTime)),
      },
    ];
  });
  protected readonly history = computed(() => historyLines(this.message(), this.texts));

  constructor() {
    // `ion-icon` finds an icon by name only once it is registered.
    addIcons({ timeOutline });
  }

  protected close(): void {
    void this.modals.close();
  }
}

function line(person: Person, seconds: number | string | null | undefined) {
  const { mmddyyhma } = AppConstants.dateFormat;
  // The times are in seconds and `Date` takes milliseconds, so 60 or "60" becomes 60000. Null,
  // undefined and 0 give an empty text instead of a date in 1970.
  return { person, time: seconds ? formatDate(new Date(Number(seconds) * 1000), mmddyyhma) : '' };
}
