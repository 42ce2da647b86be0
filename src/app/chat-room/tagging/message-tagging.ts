/*
 * Takes a choice of tags from the modal to the server, to the rows and to the other members. The
 * modal is prepared from the target rows and ends in one of three ways: closed, left to tick
 * several messages, or with a choice. A choice is checked against the rows as they are by then,
 * stored, announced through RoomTags and confirmed to the user. TagSelection is shared with the
 * ticking mode: it supplies the rows when no message is given and is reset after a successful
 * store.
 */
import { Injectable, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { OutgoingPush } from '../../core/push/outgoing-push';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { TextService } from '../../core/ui/text-service';
import { TagChoice, TagModal, TagModalParams, TagService } from '../../message-center';
import { ChatMessage } from '../chat-records';
import { RoomHistory } from '../history/room-history';
import { Room } from '../page/room';
import { RoomTags } from './room-tags';
import { patientOfRows, taggedPatient, toTagPatient } from './tag-patient';
import { TagSelection, canBeTagged } from './tag-selection';
import { toTagChange } from './tag-update';

/** Tags one message, or those that are ticked. */
@Injectable()
export class MessageTagging {
  private readonly common = inject(CommonService);
  private readonly history = inject(RoomHistory);
  private readonly modal = inject(TagModal);
  private readonly push = inject(OutgoingPush);
  private readonly room = inject(Room);
  private readonly roomTags = inject(RoomTags);
  private readonly selection = inject(TagSelection);
  private readonly settings = inject(TenantSettings);
  private readonly tags = inject(TagService);
  private readonly texts = inject(TextService);

  /** Without a message it is about the ticked ones. */
  readonly presentTagModal = oneAtATime(async (message?: ChatMessage) => {
    const result = await this.modal.open(this.modalParams(this.targets(message)));
    if (!result) return;
    // The two kinds of result are told apart by this property. The message that the modal was
    // opened for becomes the first ticked one, and what the modal held is kept for its next
    // opening.
    if ('selectMultiple' in result) this.selection.start(result.history, message);
    else await this.doTagMessages(this.targets(message), result);
  });

  /** As the rows are now: others may tag or delete them while the modal is open. */
  private targets(message: ChatMessage | undefined): readonly ChatMessage[] {
    if (!message) return this.selection.checkedMessages();
    // Gives one row or none. The row that was passed in serves when the history has no such id,
    // and a row deleted in the meantime drops out.
    return [this.history.find(message.id) ?? message].filter(canBeTagged);
  }

  /**
   * For rows of patients 61 and 62, patientOfRows allows no integration tags and names no patient.
   * Unless the room's selected message supplies one, the modal then gets no preset and allows
   * tagging for several patients.
   */
  private modalParams(rows: readonly ChatMessage[]): TagModalParams {
    const { isMultiAdmissionsEnabled } = this.settings;
    const { allowIntegrationTags, patientTagInfo } = patientOfRows(rows, isMultiAdmissionsEnabled);
    // A patient of the room's selected message goes before the one that the rows are tagged with.
    const preset =
      this.room.selectedMessageData()?.patient_data?.[0] ?? taggedPatient(patientTagInfo);
    const workflow = this.settings.getConfigValue(ConfigKeys.defaultPatientsWorkflow);
    const patient =
      preset && toTagPatient(preset, workflow === AppConstants.workflowAlternateContact);
    const { admissionId, admissionName } = patient ?? {};
    // The kept state is spread first, so the values worked out from the present rows win over
    // those of an earlier opening. Without a kept state the spread adds nothing.
    return {
      ...this.selection.tagHistory(),
      chatRoomPatient: patient,
      admissionDetails:
        isMultiAdmissionsEnabled && allowIntegrationTags ? { admissionId, admissionName } : {},
      allowMultiPatientTagging: !patient,
      allowIntegrationTags,
    };
  }

  private async doTagMessages(rows: readonly ChatMessage[], choice: TagChoice): Promise<void> {
    // Without a message the server would tag the whole thread.
    if (rows.length === 0) {
      return this.common.showMessage('VALIDATION_MESSAGES.SELECT_MESSAGES_TO_TAG');
    }
    // The tags of the target rows are pooled, so a tag that just one of them carries is already
    // among those compared with the choice.
    const present = rows.flatMap(({ tagedItems }) => tagedItems ?? []);
    if (this.tags.refuseDuplicates(choice.selectedTags, present)) return;
    await this.processMessagesTagging(
      rows.map(({ id }) => id),
      choice,
    );
  }

  private async processMessagesTagging(messageIds: string[], choice: TagChoice): Promise<void> {
    const stored = await this.tags.addChatTags({
      chatroomId: this.room.roomId,
      tags: choice.selectedTags,
      patient: choice.selectedUser,
      messageIds,
    });
    // Leaving here keeps the ticked messages, so the user can try again without selecting them
    // anew.
    if (!stored) return;
    // Announced after the store, as the others are told of the tags as a fact; whether approval is
    // required is known from the reply alone.
    this.roomTags.announce(toTagChange(choice, messageIds, stored.approvalRequired));
    this.selection.cancelMultiTag();
    this.common.showMessage(
      stored.approvalRequired
        ? 'MESSAGES.MESSAGE_TAGGED_SENT_FOR_APPROVAL'
        : 'MESSAGES.MESSAGE_TAGGED_AUTO_APPROVED',
      { isFailure: false },
    );
    // Tags that need no approval are finished here; the rest is a notification addressed by the
    // formApprover privilege.
    if (!stored.approvalRequired) return;
    // The tags are stored whether or not this gets through, and the user hears of its failure.
    await this.push
      .sentPushNotification({
        chatRoomOrToId: String(this.room.roomId),
        userId: this.room.currentUser,
        message: this.texts.translate('MESSAGES.APPROVAL_MESSAGE'),
        privilegeKey: 'formApprover',
      })
      .catch(() => undefined);
  }
}
