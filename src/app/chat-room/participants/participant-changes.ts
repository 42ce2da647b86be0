/*
 * Removing a person or a role asks for confirmation, sends the request and then takes one shared
 * path, which consults the room's current list when the answer isn't a success. Restoring asks and
 * sends too, but ends in a simpler path with a fixed refusal message. All successes meet in one
 * method that has the user list fetched again and shows a toast. A false result covers a declined
 * question as well as a failed request, so callers can't tell the two apart.
 */
import { Injectable, inject } from '@angular/core';
import { Observable, catchError, of, throwError } from 'rxjs';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import { isSameId } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import { isUnanswered } from '../../core/http/request-failure';
import { untold } from '../../core/interceptors/app-http-interceptor';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { TextService } from '../../core/ui/text-service';
import type { ChatParticipant, ChatRoleParticipant, ChatRoomUsers } from '../chat-records';
import { RoomUsersClient } from '../members/room-users-client';

/**
 * A missing `success` counts as a refusal, the same as false.
 */
interface Answer {
  success?: boolean;
}

/**
 * What the shared removal path needs to know once the request is out, in one shape for people and
 * roles. `isStillHere` gives undefined when the room's data lacks the list in question, and that
 * counts as gone.
 */
interface Removed {
  chatroomId: number;
  displayName: string;
  id: number | string;
  isStillHere: (users: ChatRoomUsers) => boolean | undefined;
}

const version = AppConstants.apiVersions.apiV5;

/** Removes people and roles from a room and brings them back. Each resolves to whether it did. */
@Injectable()
export class ParticipantChanges {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly roomUsers = inject(RoomUsersClient);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);

  async removeParticipant(chatroomId: number, user: ChatParticipant): Promise<boolean> {
    const own = this.shared.userData();
    // Ids come as numbers or strings, so '34' and 34 must match. Without user data the right side
    // is NaN, which equals nothing, and the user is then treated as somebody else.
    const isSelf = Number(user.userId) === Number(own?.userId);
    const name = isSelf ? this.texts.translate('LABELS.YOURSELF') : user.displayName;
    const question = { message: 'MESSAGES.YOU_WANT_TO_REMOVE_USER', params: { name } };
    // Declining ends here, before a request is built.
    if (!(await this.questions.ask({ ...question, deed: 'BUTTONS.REMOVE' }))) return false;
    const request = this.http.doPost<Answer>({
      endpoint: ApiEndpoints.removeChatRoomParticipants,
      contentType: 'form',
      parseToString: true,
      payload: { chatroomId, userId: user.userId },
      context: untold,
    });
    // Both texts get the same two names. `fromName` falls back to an empty string because `markup`
    // takes strings only.
    const success = this.markup(
      isSelf
        ? 'MESSAGES.CHATROOM_REMOVE_SELF_SUCCESS'
        : 'MESSAGES.CHATROOM_REMOVE_PARTICIPANT_SUCCESS',
      { participantName: user.displayName, fromName: own?.displayName ?? '' },
    );
    const isStillHere = ({ chatParticipants }: ChatRoomUsers) =>
      chatParticipants?.some(({ userId }) => isSameId(userId, user.userId));
    // `displayName` comes out of the spread. `id` stands after it, so that the user id wins over
    // any `id` the record itself may carry.
    return this.remove(request, success, { chatroomId, ...user, id: user.userId, isStillHere });
  }

  /**
   * Works as `removeParticipant` does, but looks for the role in `roleParticipants`. The request
   * carries the id as a number, while the later look at the list compares the id as it was given.
   */
  async removeRole(chatRoomId: number, { id, name }: ChatRoleParticipant): Promise<boolean> {
    const isMeant = await this.questions.ask({
      header: 'MESSAGES.YOU_WANT_TO_REMOVE_ROLE',
      message: 'MESSAGES.REMOVE_ROLE_CONFIRM',
      params: { name },
      deed: 'BUTTONS.REMOVE',
    });
    if (!isMeant) return false;
    const request = this.http.doDelete<Answer>({
      endpoint: ApiEndpoints.removeRoleParticipantFromChatRoom,
      version,
      payload: { chatRoomId, roleId: Number(id) },
      context: untold,
    });
    const success = this.markup('MESSAGES.CHATROOM_REMOVE_ROLE_SUCCESS', { roleName: name });
    const isStillHere = ({ roleParticipants }: ChatRoomUsers) =>
      roleParticipants?.some((role) => isSameId(role.id, id));
    // The parameter is spelled `chatRoomId` and the shared path reads `chatroomId`, so the name is
    // mapped here.
    const removed = { chatroomId: chatRoomId, displayName: name, id, isStillHere };
    return this.remove(request, success, removed);
  }

  /** All removed members of `role`, or without one the single member. */
  async restoreRoleUsers(
    chatRoomId: number,
    users: readonly ChatParticipant[],
    role?: ChatRoleParticipant,
  ): Promise<boolean> {
    // Without a role the first user is read directly, so the caller must then pass at least one.
    const question = role
      ? this.markup('MESSAGES.RESTORE_ALL_USERS_TO_ROOM', { roleName: role.name })
      : this.markup('MESSAGES.RESTORE_USER_TO_ROOM', { userName: users[0].displayName });
    if (!(await this.questions.ask({ message: question, deed: 'BUTTONS.RESTORE' }))) return false;
    // What `id` means depends on `type`: a role's id with 'role', a person's user id with
    // 'roleUser'. Role '7' gives type 'role' and id 7, and the `users` passed along serve only for
    // the toast.
    const data = role
      ? { type: 'role', id: Number(role.id), chatRoomId }
      : { type: 'roleUser', id: Number(users[0].userId), chatRoomId };
    const request = this.http.doPost<Answer>({
      endpoint: ApiEndpoints.manageChatParticipants,
      version,
      payload: { data, action: 'restore' },
    });
    // The toast lists everybody by name, such as "Ann, George", also when a whole role is
    // restored.
    const success = this.markup('MESSAGES.CHATROOM_RESTORE_USERS_SUCCESS', {
      users: users.map(({ displayName }) => displayName).join(', '),
    });
    return this.send(request, success, 'MESSAGES.CHATROOM_RESTORE_USERS_FAILURE');
  }

  /**
   * The server refuses to remove who has gone already, which is what the user wanted. Where its answer
   * is lost, the room's list tells the same.
   */
  private async remove(request: Observable<Answer>, success: string, one: Removed) {
    // A request that got no answer is turned into an unsuccessful one, so that it takes the same
    // route as a refusal and the room's list decides. Other errors are thrown on for `answerOf` to
    // handle.
    const answer = await this.failure.answerOf(
      request.pipe(
        catchError((error) =>
          isUnanswered(error) ? of({ success: false }) : throwError(() => error),
        ),
      ),
    );
    if (!answer) return false;
    const { chatroomId, displayName, id } = one;
    // Only a removal that the server has confirmed is tracked. Somebody found to be gone below may
    // have been removed by another user, so nothing is recorded under this user's name.
    if (answer.success) {
      this.trackRemoval(chatroomId, displayName, id);
      return this.tellSuccess(success);
    }
    // Fetched anew, since a list loaded before the request can't tell whether the removal took
    // place.
    const room = await this.failure.answerOf(this.roomUsers.fetch(chatroomId));
    if (!room) return false;
    // If user 35 was to go and the list now holds 34 and 62, the wish is fulfilled and the result
    // is true, with a text that says the person has gone. Without `data` nothing is proven, and
    // the common error is shown instead.
    if (room.data && !one.isStillHere(room.data)) {
      return this.tellSuccess(this.markup('MESSAGES.PARTICIPANT_HAS_GONE', { name: displayName }));
    }
    this.failure.show('ERROR_MESSAGES.COMMON_ERROR_MSG');
    return false;
  }

  /**
   * Expects a message that has been through `markup`. The literal return type lets callers
   * announce the success and return their result in one statement.
   */
  private tellSuccess(message: string): true {
    this.shared.chatUsersListUpdated.next({ refetch: true });
    this.common.showToast({ message, color: 'success' });
    return true;
  }

  /**
   * An answer without success shows `refusal`. No answer at all gives false without a further
   * message from here.
   */
  private async send(
    request: Observable<Answer>,
    success: string,
    refusal: string,
  ): Promise<boolean> {
    const answer = await this.failure.answerOf(request);
    if (answer?.success) return this.tellSuccess(success);
    if (answer) this.failure.show(refusal);
    return false;
  }

  private trackRemoval(chatroomId: number, removedUser: string, id: number | string): void {
    this.activity.trackActivity({
      type: ActivityNames.messaging,
      name: ActivityNames.removeFromChatSession,
      des: {
        data: { removedBy: this.shared.userData()?.displayName, removedUser, chatroomId, id },
        desConstant: ActivityNames.removeFromChatSessionDes,
      },
    });
  }

  /** Alerts and toasts show markup, and people choose their own names. */
  private markup(key: string, names: Record<string, string>): string {
    // The whole translation is escaped, not just the names in it, so a tag written into a
    // translation would show up as plain text.
    return escapeHtml(this.texts.translate(key, names));
  }
}
