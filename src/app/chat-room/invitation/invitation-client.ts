/*
 * Wraps the invitation endpoints and turns their records into the candidates that the modal lists.
 * The two getters are plain reads that give an empty list when the server sends null. inviteUsers
 * posts the choice, and tellOutcome then reports the answer to the user and the activity log
 * before the result goes back to the caller. A request that yields no usable answer ends as
 * undefined, after the user has been told.
 */
import { Injectable, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { escapeHtml } from '../../core/helpers/escape-html';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import {
  Candidate,
  ContactRecord,
  InviteTab,
  contactCandidate,
  invitedFields,
  roleCandidate,
} from './candidates';
import type { InvitationAnswer, InvitationResult, RoleRecord } from './invitation.records';

/**
 * The tab must be the one the candidates were chosen on, since it decides both the fields sent and
 * how the names are read from the answer.
 */
export interface Invitation {
  chatroomId: number;
  msgGrpId: number;
  tab: InviteTab;
  chosen: readonly Candidate[];
}

/** Asks the server whom there is to invite, invites them, and tells the user how it went. */
@Injectable()
export class InvitationClient {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly user = inject(SharedService).userData;

  getRoles(): Observable<Candidate[]> {
    return this.http
      .doGet<RoleRecord[] | null>({
        endpoint: ApiEndpoints.getUserRolesWithTenants,
        extraParams: { optionShow: 'staffroles' },
        loader: false,
      })
      .pipe(map((roles) => (roles ?? []).map(roleCandidate)));
  }

  /**
   * An answer that is null or has no data counts as no contacts. A failed request still reaches
   * the subscriber as an error.
   */
  getAssociateContacts(patientId: number): Observable<Candidate[]> {
    return this.http
      .doGet<{ data?: ContactRecord[] } | null>({
        endpoint: ApiEndpoints.getAlternateContacts,
        extraParams: {
          tenantId: this.user()?.tenantId,
          patientId,
          isActive: 1,
          chatRoomInvite: true,
        },
        loader: false,
      })
      .pipe(map((answer) => (answer?.data ?? []).map(contactCandidate)));
  }

  /** Nothing when the request failed. */
  async inviteUsers(invitation: Invitation): Promise<InvitationResult | undefined> {
    // The user's id, name and tenant setting are read when the invitation is sent, not when the
    // client is created.
    const { chatroomId, msgGrpId, tab, chosen } = invitation;
    const answer = await this.failure.answerOf(
      this.http.doPost<{ data?: InvitationAnswer }>({
        endpoint: ApiEndpoints.inviteUserToChatRoom,
        contentType: 'form',
        parseToString: true,
        payload: {
          chatroomId,
          invitedById: this.user()?.userId,
          invitedBy: this.user()?.displayName,
          msgGrpId,
          addUserToGroup:
            this.settings.getConfigValue(ConfigKeys.addUserToGroupOnInviteToChatSession) ?? '',
          ...invitedFields(tab, chosen),
        },
      }),
    );
    if (!answer) return undefined;
    // An answer without data is treated like a failed request: the user is told and the caller
    // gets undefined, which is what void returns.
    if (!answer.data) return void this.failure.show();
    const { data } = answer;
    this.tellOutcome(invitation, data);
    // For patients the chosen candidates stand in for the server's list, so the caller sees
    // newcomers even if invitedUsersInfo is absent.
    return {
      response: data.invitedMessage,
      invitedUsers: tab === 'patients' ? chosen : data.invitedUsersInfo,
      invitedRoles: data.invitedRoles,
    };
  }

  /**
   * The success, failure and error parts are checked one by one, not as alternatives. An answer
   * with both statuses set gives a toast for those invited and a message for those who were not.
   */
  private tellOutcome({ chatroomId, tab, chosen }: Invitation, answer: InvitationAnswer): void {
    // Called without arguments it names those who were invited. On the patients tab it ignores
    // both lists and takes the first chosen one, so chosen must not be empty. Two staff members
    // give "Ann,Bob", and a missing list gives no names.
    const names = (users = answer.invitedUsersInfo, roles = answer.invitedRoles) => {
      if (tab === 'patients') return chosen[0].name;
      const all =
        tab === 'groups' ? roles?.map((one) => one.roleName) : users?.map((one) => one.displayName);
      return all?.join(',') ?? '';
    };
    // Only the text put on screen is escaped; the activity entry keeps the message as it was
    // translated. The room id and message are spread after data, so data can't replace them.
    const tell = (message: string, isFailure: boolean, desConstant: string, data = {}) => {
      const told = escapeHtml(message);
      // Some may be invited and others not: one message would take the place of the other.
      if (isFailure) this.common.showMessage(told, { isFailure });
      else this.common.showToast({ message: told });
      this.activity.trackActivity({
        type: ActivityNames.messaging,
        name: ActivityNames.inviteToChatSession,
        des: { data: { ...data, chatroomId, message }, desConstant },
        linkageId: chatroomId,
      });
    };

    // Statuses come as numbers or strings. A missing one becomes NaN, which equals nothing, so its
    // branch is skipped.
    if (Number(answer.inviteStatus) === AppConstants.statusSuccess) {
      const { inviteRoles, multipleInvite } = invitedFields(tab, chosen);
      tell(
        this.texts.translate('MESSAGES.MESSAGE_INVITE_SUCCESS', {
          inviteList: names(),
        }),
        false,
        inviteRoles
          ? ActivityNames.inviteRolesToChatSessionDes
          : ActivityNames.inviteUsersToChatSessionDes,
        { invitedBy: this.user()?.displayName, invited: inviteRoles ?? multipleInvite },
      );
    }
    if (Number(answer.inviteFailedStatus) === AppConstants.statusSuccess) {
      // The empty lists matter: undefined would bring in the defaults of names, and the people
      // just invited would be listed as failed.
      tell(
        this.texts.translate('MESSAGES.MESSAGE_INVITE_ALREADY_ADDED', {
          failList: names(answer.failedUsersInfo ?? [], answer.failedRoles ?? []),
        }),
        true,
        ActivityNames.inviteToChatSessionFailedDes,
      );
    }
    if (answer.error?.message) this.failure.show(answer.error.message);
  }
}
