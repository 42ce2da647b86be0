/*
 * Stands between the tagging dialogs and the server. It loads the list of tags, lets the user pick
 * from it, turns away tags that are present already and posts the rest for a thread or for single
 * messages. Most requests go through Failures and come back as undefined when they fail, so
 * callers test the result instead of catching. The integration check is the exception and leaves
 * its errors to the subscriber.
 */
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { escapeHtml } from '../../core/helpers/escape-html';
import type { Id } from '../../core/helpers/ids';
import { mergeSelectedData } from '../../core/helpers/merge-selected';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import {
  AdvancedSelect,
  AdvancedSelectQuestion,
} from '../../shared-ui/advanced-select/advanced-select';
import type { AddChatTagsRequest, MessageTag, TagPatientChoice } from './tag-records';
import { duplicateTagNames, tagsForAudience } from './tag-rules';

export interface Tagging {
  chatroomId: Id;
  tags: readonly MessageTag[];
  /** Left out, the whole thread is tagged. */
  messageIds?: readonly Id[];
  /**
   * Left out, the request carries configFalse in place of a patient id.
   */
  patient?: TagPatientChoice;
}

export interface IntegrationQuestion {
  patientId: Id;
  /** The server's name for the id of the tag. */
  messageId: Id;
  admissionId: Id;
  action: string;
}

/** Lists, chooses and sends the tags of threads and messages. The user is told of every failure. */
@Service()
export class TagService {
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly select = inject(AdvancedSelect);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  /**
   * Undefined stands for a list that could not be had, while an empty array is a proper answer;
   * TagComponent relies on this to decide whether to load again. Called without arguments, it
   * neither excludes integration tags nor filters by audience.
   */
  async fetchTags({ withoutIntegration = false, forOwnAudience = false } = {}): Promise<
    MessageTag[] | undefined
  > {
    const tags = await this.failures.answerOf(
      this.http.doGet<MessageTag[]>({
        endpoint: ApiEndpoints.getAlltags,
        extraParams: {
          tag_type: 1,
          patientTenantId: this.shared.userData()?.tenantId,
          integrationEnabled: withoutIntegration ? false : undefined,
        },
      }),
    );
    // Also turns away replies that arrive but aren't a list, since the filter below needs an
    // array.
    if (!Array.isArray(tags)) return undefined;
    return forOwnAudience ? tagsForAudience(tags, this.settings.loggedUserIsPatient()) : tags;
  }

  /** Nothing when the user leaves the list without an answer. */
  async chooseTags(
    tags: readonly MessageTag[],
    { chosen, ...question }: { chosen?: readonly MessageTag[] } & Partial<AdvancedSelectQuestion>,
  ): Promise<MessageTag[] | undefined> {
    // The caller's question is spread last, so it can replace the title or the search setting
    // given here.
    const answer = await this.select.choose({
      options: mergeSelectedData(chosen, tags),
      headerTitle: this.texts.translate('LABELS.SELECT_ONE_OR_MORE_TAGS'),
      showSearch: true,
      ...question,
    });
    // The result holds the tag objects from the list passed in, in that list's order: with tags 3,
    // 4 and 9 and an answer that selects 9 and 3, it is 3 and 9. Ids must be strictly equal. An
    // answer with nothing selected gives an empty array, not undefined.
    return (
      answer && tags.filter((tag) => answer.some(({ id, selected }) => selected && id === tag.id))
    );
  }

  /** True, and the user is told which, when a chosen tag is there already. */
  refuseDuplicates(
    chosen: readonly MessageTag[],
    present: readonly Pick<MessageTag, 'id'>[],
  ): boolean {
    // Ids are compared as numbers, so '3' on a message matches a chosen tag 3. Without a match
    // nothing is shown and the caller may go on.
    const names = duplicateTagNames(chosen, present);
    if (names.length === 0) return false;
    // Joined first and escaped as one text, so markup characters in a tag's name show as plain
    // characters.
    const tags = escapeHtml(names.join(', '));
    this.common.showMessage('MESSAGES.TAGS_ALREADY_EXISTS', { params: { tags } });
    return true;
  }

  /** Nothing when the tags were not stored. */
  async addChatTags(tagging: Tagging): Promise<{ approvalRequired: boolean } | undefined> {
    // Two kinds of failure end in undefined: no reply at all, and a reply without success. Only
    // the second has an error text, which is shown from here.
    const reply = await this.failures.answerOf(
      this.http.doPost<{ success?: boolean; approvalRequired?: boolean; error?: string }>({
        endpoint: ApiEndpoints.chatSignatureAction,
        extraParams: { action: 'addchattags' },
        payload: this.request(tagging),
      }),
    );
    if (!reply) return undefined;
    // A missing approvalRequired becomes false, so callers get a real boolean.
    if (reply.success) return { approvalRequired: !!reply.approvalRequired };
    this.failures.show(reply.error);
    return undefined;
  }

  /** Whether the record system will take a tagged message. It fails with the server's own body. */
  getDocTypeIntegrationStatus(
    question: IntegrationQuestion,
  ): Observable<{ success?: boolean; message?: string } | null> {
    const { patientId, messageId, admissionId, action } = question;
    // Does not pass through Failures, and skips the common error handling, because
    // IntegrationCheck reads the message out of the error and puts it into its own question. An
    // empty admissionId, as toTagChoice gives with multi-admissions off, is sent as undefined.
    return this.http.doPost({
      endpoint: ApiEndpoints.checkMessageTagIntegration,
      extraParams: {
        patient_id: patientId,
        messageId,
        action,
        admissionId: admissionId || undefined,
      },
      contentType: 'form',
      payload: '',
      skipErrorHandling: true,
    });
  }

  /**
   * Builds the body for one thread. Tag ids are made numbers and joined, so 3 and '4' become
   * "3;4". Without messageIds the id list is empty, which stands for the whole thread. The
   * admission is passed on only with multi-admissions on, whatever the patient choice holds.
   */
  private request({ chatroomId, tags, messageIds = [], patient }: Tagging): AddChatTagsRequest {
    const { settings } = this;
    return {
      chatroomIds: [chatroomId],
      single: patient?.id ?? AppConstants.configFalse,
      multiple: tags.map(({ id }) => Number(id)).join(';'),
      id: messageIds,
      timezone: settings.getConfigValue(ConfigKeys.tenantTimezoneName),
      config_identity_value: settings.getConfigValue(ConfigKeys.esiCodeForPatientIdentity),
      config_staff_identity: settings.getConfigValue(ConfigKeys.esiCodeForStaffIdentity),
      config_staff_name: settings.getConfigValue(ConfigKeys.esiCodeForStaffName),
      enable: settings.getConfigValue(ConfigKeys.enableProgressNoteIntegration),
      admissionId: settings.isMultiAdmissionsEnabled ? patient?.admissionId : undefined,
    };
  }
}
