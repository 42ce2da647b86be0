/*
 * Lets the user edit the room's subject, stores it on the server and spreads it once it is stored.
 * Control runs from presentSubjectModal through edit to store, and store calls announce for an
 * accepted change. Announcing updates the room's record and the inbox thread, then sends a system
 * message to the room. A text that could not be stored stays in a field of the instance and fills
 * the popover the next time.
 */
import { Injectable, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { DeviceOrientation } from '../../core/device/device-orientation';
import { escapeHtml } from '../../core/helpers/escape-html';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { MessageSender, ThreadStore } from '../../message-center';
import { Room } from '../page/room';

/** Changes the room's subject, and tells the room and the inbox. */
@Injectable()
export class RoomSubject {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly modals = inject(Modals);
  private readonly orientation = inject(DeviceOrientation);
  private readonly room = inject(Room);
  private readonly sender = inject(MessageSender);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  private readonly threads = inject(ThreadStore);

  /** What could not be stored, for the next try. */
  private unsaved?: string;

  readonly presentSubjectModal = oneAtATime(async () => {
    // Read before the popover opens, because the room's subject can change while the user is
    // typing; both values are compared afterwards.
    const before = this.room.groupSubject();
    const edited = await this.orientation.inLandscape(() => this.edit());
    // Nor is what somebody else has made of it meanwhile taken back.
    const isChanged = edited && ![before, this.room.groupSubject()].includes(edited.subject);
    // Set before the request, so the text survives a failed or throwing store. With subject A, an
    // edit to B that fails leaves B here, and the popover opens with B next time. Cancelling, or
    // handing in A again, clears it and posts nothing. The test is on the edited object, not its
    // text, so an empty subject counts as a change.
    this.unsaved = isChanged ? edited.subject : undefined;
    if (isChanged && (await this.store(edited.subject))) this.unsaved = undefined;
  });

  /**
   * The popover's code is loaded when it is asked for. The ?? matters: an unsaved empty text is
   * offered again, where || would fall back to the room's subject.
   */
  private async edit(): Promise<{ subject: string } | undefined> {
    return this.modals.ask<{ subject: string }>({
      component: import('./subject-popover').then((m) => m.SubjectPopover),
      componentProps: { subject: this.unsaved ?? this.room.groupSubject() },
      label: 'LABELS.UPDATE_SUBJECT',
    });
  }

  /**
   * Resolves to true for a stored subject, which is what lets the caller forget the unsaved text.
   */
  private async store(subject: string): Promise<boolean> {
    const reply = await this.failures.answerOf(
      this.http.doPost<{ status?: number | string }>({
        endpoint: ApiEndpoints.updateChatSubject,
        extraParams: { chatroomid: this.room.roomId },
        contentType: 'form',
        payload: { name: subject },
      }),
    );
    // Without a reply there is neither a message nor an activity record from here.
    if (!reply) return false;
    // The status may come as 1 or as '1', and Number makes them equal; a missing one becomes NaN
    // and counts as not stored.
    const isStored = Number(reply.status) === 1;
    if (isStored) this.announce(subject);
    this.common.showMessage(
      isStored
        ? 'SUCCESS_MESSAGES.MESSAGE_SUBJECT_UPDATED'
        : 'ERROR_MESSAGES.FAILED_SUBJECT_UPDATE',
    );
    // Both outcomes are tracked under the same name and differ in their description.
    this.activity.trackActivity({
      type: ActivityNames.updateMessageGroupSubjectType,
      name: ActivityNames.updateMessageGroupSubject,
      des: {
        data: { displayName: this.shared.userData()?.displayName, subject },
        desConstant: isStored
          ? ActivityNames.updateMessageGroupSubjectDesc
          : ActivityNames.failedUpdateMessageGroupSubjectDesc,
      },
    });
    return isStored;
  }

  /**
   * Display name and subject are text that users typed, so they are escaped where they go into the
   * message. The room's record, the thread and the topic get the subject as it was typed; escaping
   * it there as well would change the value itself.
   */
  private announce(subject: string): void {
    const { roomId } = this.room;
    const user = this.shared.userData();
    this.room.updateRecord({ subject });
    this.threads.updateThread(roomId, (thread) => ({ ...thread, chatSubject: subject }));
    this.sender.sendSystemMessage({
      chatRoomId: String(roomId),
      data: this.texts.translate('MESSAGES.UPDATE_GROUP_MESSAGE', {
        displayName: escapeHtml(user?.displayName),
        subject: escapeHtml(subject),
      }),
      insert: true,
      messageType: this.room.messageType(),
      notification: true,
      tenantId: user?.tenantId,
      tenantName: user?.tenantName,
      topic: subject,
    });
  }
}
