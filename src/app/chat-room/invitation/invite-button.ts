/*
 * Opens the invite modal with what the room knows, then follows up on its result. The modal only
 * invites; announce, which runs in this button, updates the room afterwards. It may add the
 * server's message to the history, fetches the members again, and sends a system message and
 * perhaps a push notification to those newly added. Each step needs the one before, so an early
 * return also skips the later ones.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { personAddOutline } from 'ionicons/icons';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { createMessageUniqueId } from '../../core/helpers/ids';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { MessageSender } from '../../message-center';
import { RoomPush } from '../attachments/room-push';
import { noFilter } from '../history/history-filter';
import { RoomHistory } from '../history/room-history';
import { RoomMembers } from '../members/room-members';
import { Room } from '../page/room';
import type { InvitationResult } from './invitation.records';

const { administratorId, chatRoomActionType, sourceId, sourceCategoryId } = AppConstants;

/** Opens the invite modal, and afterwards tells the room and its newcomers. */
@Component({
  selector: 'button[appInviteButton]',
  imports: [IonIcon],
  template: `
    <ion-icon name="person-add-outline" aria-hidden="true" />
    <ng-content />
  `,
  styles: `
    ion-icon {
      font-size: 20px;
    }
  `,
  host: { type: 'button', '(click)': 'presentInviteModal()' },
})
export class InviteButton {
  private readonly history = inject(RoomHistory);
  private readonly members = inject(RoomMembers);
  private readonly modals = inject(Modals);
  private readonly push = inject(RoomPush);
  private readonly room = inject(Room);
  private readonly sender = inject(MessageSender);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  constructor() {
    addIcons({ personAddOutline });
  }

  /**
   * Nothing opens until the members are known, because the modal leaves present members out of its
   * contacts and needs the patient's id. The modal's code is loaded only when it is opened.
   */
  protected readonly presentInviteModal = oneAtATime(async () => {
    if (!(await this.members.areKnown())) return;
    const modal = await this.modals.create({
      id: 'chat-invite',
      component: import('./chat-invite-component').then((m) => m.ChatInviteComponent),
      componentProps: {
        chatRoomId: this.room.roomId,
        messageGroupId: Number(this.room.messageGroupId()) || 0,
        patientId: this.members.patientId(),
        roomUsers: this.members.roomUsers(),
        // An arrow function, so that announce keeps this button as its this when the modal calls
        // it.
        invited: (result: InvitationResult) => this.announce(result),
      },
      label: 'TITLES.INVITE',
    });
    await modal.present();
  });

  /**
   * Runs after the modal has closed, and the modal doesn't wait for it.
   */
  private async announce({ response, invitedUsers, invitedRoles }: InvitationResult) {
    const { roomId } = this.room;
    // The message is added here only while the history is filtered by something other than
    // noFilter. It carries the administrator's id, not that of the user who invited.
    if (response && this.history.filter().filterOptions !== noFilter.filterOptions) {
      const id = createMessageUniqueId(roomId, administratorId);
      this.history.add({ id, message: response, userid: administratorId });
    }
    if (!invitedUsers?.length && !invitedRoles?.length) return;

    // The added ids come from the refreshed member list, not from the invitation's answer. If the
    // fetch gives nothing, added is empty and nobody is notified.
    const { added = [] } = (await this.members.fetchRoomUsers('inviteSuccess')) ?? {};
    if (added.length === 0 || !response) return;
    const user = this.shared.userData();
    this.sender.sendSystemMessage({
      data: response,
      insert: false,
      chatRoomId: roomId,
      notificationToId: added,
      tenantId: user?.tenantId,
      tenantName: user?.tenantName,
    });
    // Both settings must be on: with the push setting alone, newcomers get the system message but
    // no push notification.
    const isPushed =
      this.settings.isEnableConfig(ConfigKeys.showPushNotificationForChatRoomInvite) &&
      this.settings.isEnableConfig(ConfigKeys.showChatHistoryToNewParticipant);
    if (!isPushed) return;
    this.push.sentPushNotification(this.texts.translate('MESSAGES.CHAT_INVITE_NOTIFICATION'), {
      target: added,
      action: chatRoomActionType.invite,
      source: {
        sourceId: String(sourceId.other),
        sourceCategoryId: sourceCategoryId.userIniviteNotification,
      },
    });
  }
}
