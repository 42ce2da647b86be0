/*
 * Asks the user, posts the removal to the server, then shows the outcome and records a success as
 * an activity. `remove` leads through all of it: a declined question ends it before any request,
 * while a refusing reply and an error object both end in `refuse`. The caller gets only true or
 * false and has to update its own list of tags.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { escapeHtml } from '../../core/helpers/escape-html';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { ShownTag } from './chat-tag';

export interface TaggedPlace {
  chatRoomId: Id | null | undefined;
  /** None for a thread. */
  messageId: Id | null | undefined;
}

/**
 * What is read from a thrown error. The value is merely cast to this, so every member is optional
 * and read with care.
 */
interface RemovalRefusal {
  status?: { code?: number };
  data?: { errors?: { message?: string }[] };
}

/** Takes a tag off a thread or a message, once the user has confirmed it. */
@Service()
export class TagRemoval {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly http = inject(HttpService);
  private readonly questions = inject(Questions);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /** Whether the tag is gone; the user has been told either way. */
  async remove(tag: ShownTag, place: TaggedPlace): Promise<boolean> {
    const question = { message: 'MESSAGES.GOING_TO_REMOVE_TAG', deed: 'BUTTONS.REMOVE' };
    if (!(await this.questions.ask(question))) return false;
    try {
      const reply = await this.post(tag, place);
      // An empty reply counts as a refusal too, and then has no reason to show.
      if (!reply?.success) return this.refuse(true, reply?.error);
    } catch (error) {
      // Other failures come as texts, and have been shown.
      if (typeof error !== 'object') return false;
      // `typeof null` is 'object' as well, so null gets this far and must not be destructured.
      const { status, data } = (error ?? {}) as RemovalRefusal;
      // Of the thrown errors only code 422 may be put down to missing access; the others show
      // their first message, or the general text.
      return this.refuse(status?.code === 422, data?.errors?.[0]?.message);
    }
    this.common.showToast({ message: 'MESSAGES.TAGS_REMOVED_SUCCESSFULLY' });
    this.report(place);
    return true;
  }

  /**
   * A message id that is missing goes out as 0, which marks the removal as one from the thread. If
   * the request completes without a reply, `firstValueFrom` rejects and `remove` handles it like
   * any other error object.
   */
  private post(tag: ShownTag, { chatRoomId, messageId }: TaggedPlace) {
    const user = this.shared.userData();
    return firstValueFrom(
      this.http.doPost<{ success?: boolean; error?: string } | null>({
        endpoint: ApiEndpoints.deleteMessageTag,
        payload: {
          tagid: tag.id,
          tagInfo: tag,
          chatroomId: chatRoomId,
          messageId: messageId || 0,
          userId: user?.userId,
          type: 0,
          apId: '',
          tenantId: user?.tenantId,
          user: user?.displayName,
          createdBy: user?.userId,
        },
      }),
    );
  }

  /**
   * Where multiple admissions are enabled, possible lack of access takes precedence over the
   * server's reason. Returning the literal false lets `remove` tell the user and end in one
   * statement.
   */
  private refuse(mayLackAccess: boolean, reason: string | undefined): false {
    const message =
      mayLackAccess && this.settings.isMultiAdmissionsEnabled
        ? 'VALIDATION_MESSAGES.NO_ACCESS_TO_ADMISSION'
        : escapeHtml(reason) || 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';
    this.common.showMessage(message, { isFailure: true });
    return false;
  }

  /**
   * Uses the same test as `post`, so a message id of 0 is recorded as a thread, with an empty text
   * for the id.
   */
  private report({ chatRoomId, messageId }: TaggedPlace): void {
    const displayName = this.shared.userData()?.displayName;
    this.activity.trackActivity({
      type: ActivityNames.messaging,
      name: ActivityNames.removeTagMessage,
      des: {
        data: { displayName, messageId: messageId || '', chatroomId: chatRoomId },
        desConstant: messageId
          ? ActivityNames.removeTagMessageFromMessageDes
          : ActivityNames.removeTagMessageFromThreadDes,
      },
    });
  }
}
