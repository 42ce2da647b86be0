/*
 * Opens a popover at the tapped element with those who have read a message. The list is fetched
 * anew for each opening, and nothing is shown if it fails to arrive or the room has left the view
 * meanwhile.
 */
import { Injectable, inject } from '@angular/core';
import { DeliveryStatus } from '../../core/constants/chat-enumerations';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import type { ChatMessage } from '../chat-records';
import { Room } from '../page/room';
import { DeliveryLists } from './delivery-lists';

@Injectable()
export class ReadReceipts {
  private readonly deliveryLists = inject(DeliveryLists);
  private readonly failures = inject(Failures);
  private readonly modals = inject(Modals);
  private readonly room = inject(Room);

  readonly presentReadPopover = oneAtATime(async (event: Event | undefined, row: ChatMessage) => {
    // The list and the component's code load side by side, so the wait is only as long as the
    // slower of the two.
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
    const popover = await this.modals.createPopover({
      component: ReadPopover,
      componentProps: { users: list.readUsers },
      event,
      reference: 'trigger',
      cssClass: 'read-blue-popover',
      mode: 'ios',
      alignment: 'center',
      side: 'bottom',
      label: 'BUTTONS.READ',
    });
    // Set on the element before it is presented, so that it doesn't open at another width first.
    popover.style.setProperty('--width', '18rem');
    await popover.present();
  });
}
