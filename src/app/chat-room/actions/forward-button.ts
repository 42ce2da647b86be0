/*
 * Forwards the open chat to somebody else when the button is clicked. It loads the room's members
 * first, lets the forward flow run, and then brings the thread list in line with the result. After
 * that it notifies the recipient and loads the members again.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { arrowRedoOutline } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Pages } from '../../core/helpers/pages';
import { TextService } from '../../core/ui/text-service';
import { ForwardFlow, ThreadStore } from '../../message-center';
import { RoomPush } from '../attachments/room-push';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';

const { chatRoomActionType, sourceId, sourceCategoryId } = AppConstants;

/** Hands the whole chat to a colleague. */
@Component({
  selector: 'button[appForwardButton]',
  imports: [IonIcon],
  template: `
    <ion-icon name="arrow-redo-outline" aria-hidden="true" />
    <ng-content />
  `,
  styles: `
    ion-icon {
      font-size: 20px;
    }
  `,
  host: { type: 'button', '(click)': 'presentForwardModal()' },
})
export class ForwardButton {
  private readonly flow = inject(ForwardFlow);
  private readonly members = inject(RoomMembers);
  private readonly pages = inject(Pages);
  private readonly push = inject(RoomPush);
  private readonly room = inject(Room);
  private readonly texts = inject(TextService);
  private readonly threads = inject(ThreadStore);

  constructor() {
    addIcons({ arrowRedoOutline });
  }

  protected readonly presentForwardModal = oneAtATime(async () => {
    // Taken before the first wait, because by then another page may be the current one. If this
    // page was left while the members loaded, no forward dialog may open over the next page.
    const page = this.pages.current;
    if (!(await this.members.fetchRoomUsers('forward')) || page.isLeft()) return;
    // Copied now, so that the thread updated after the flow is the one that was forwarded.
    const { roomId: chatroomId } = this.room;
    const forwarded = await this.flow.forward({
      chatroomId,
      siteId: this.members.forwardSiteParams().siteId,
    });
    // Without a result nothing was forwarded, so neither the thread list nor the recipient may
    // hear of it.
    if (!forwarded) return;

    const { toId, hasLeft, messageForwarded } = forwarded;
    // A user who is no longer in the chat loses its thread from the list. Otherwise the thread
    // stays and takes over the messageForwarded value from the result.
    if (hasLeft) this.threads.removeThread(chatroomId);
    else this.threads.updateThread(chatroomId, (thread) => ({ ...thread, messageForwarded }));
    this.push.sentPushNotification(this.texts.translate('MESSAGES.CHAT_FORWARD_NOTIFICATION'), {
      target: toId,
      action: chatRoomActionType.forward,
      source: {
        sourceId: String(sourceId.other),
        sourceCategoryId: sourceCategoryId.userForwardNotificationForRecipient,
      },
    });
    // For somebody who has left, this ends in the way out of the room.
    void this.members.fetchRoomUsers();
  });
}
