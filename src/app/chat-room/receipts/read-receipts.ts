import { Injectable, inject } from '@angular/core';
import { DeliveryStatus } from '../../core/constants/chat-enumerations';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { dialogAttributes } from '../../core/ui/dialog-attributes';
import { Failures } from '../../core/ui/failures';
import { PopoverController } from '../../core/ui/popover-controller';
import { TextService } from '../../core/ui/text-service';
import type { ChatMessage } from '../chat-records';
import { Room } from '../page/room';
import { DeliveryLists } from './delivery-lists';

@Injectable()
export class ReadReceipts {
  private readonly deliveryLists = inject(DeliveryLists);
  private readonly failures = inject(Failures);
  private readonly popovers = inject(PopoverController);
  private readonly room = inject(Room);
  private readonly texts = inject(TextService);

  readonly presentReadPopover = oneAtATime(async (event: Event | undefined, row: ChatMessage) => {
    const [list, { ReadPopover }] = await Promise.all([
      this.failures.answerOf(
        this.deliveryLists.getMessageDeliveredUsers({
          messageId: row.id,
          deliveryStatus: DeliveryStatus.READ,
          showLoader: false,
        }),
      ),
      import('./read-popover'),
    ]);
    if (!list || !this.room.isInView) return;
    const popover = await this.popovers.create({
      component: ReadPopover,
      componentProps: { users: list.readUsers },
      event,
      reference: 'trigger',
      cssClass: 'read-blue-popover',
      mode: 'ios',
      alignment: 'center',
      side: 'bottom',
      htmlAttributes: dialogAttributes(this.texts.translate('BUTTONS.READ')),
    });
    popover.style.setProperty('--width', '18rem');
    await popover.present();
  });
}
