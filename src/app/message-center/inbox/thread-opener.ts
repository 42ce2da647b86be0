/*
 * Takes a tap on a row to the chat page, or unfolds the replies beneath the row. Neither happens
 * while selection mode is on. Both ways write to the shared InboxList by room id and leave the
 * thread passed in as it was. Opening a chat counts as reading it: the counts and the row change
 * before navigation starts.
 */
import { Injectable, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { ChatPush } from '../../core/push/chat-push';
import { SharedService } from '../../core/state/shared-service';
import { Failures } from '../../core/ui/failures';
import { NavController } from '../../core/ui/nav-controller';
import { InboxThread } from '../store/inbox.records';
import { ThreadStore } from '../store/thread-store';
import { InboxList } from './inbox-list';
import { afterOpening } from './thread-rules';
import { ThreadSelection } from './thread-selection';

/** What a tap on a row opens: its chat room, or the replies to a masked message. */
@Injectable()
export class ThreadOpener {
  private readonly activity = inject(ActivityService);
  private readonly failures = inject(Failures);
  private readonly list = inject(InboxList);
  private readonly navCtrl = inject(NavController);
  private readonly push = inject(ChatPush);
  private readonly route = inject(ActivatedRoute);
  private readonly selection = inject(ThreadSelection);
  private readonly shared = inject(SharedService);
  private readonly store = inject(ThreadStore);

  readonly gotoChatPage = oneAtATime(async (thread: InboxThread, reply?: InboxThread) => {
    if (this.selection.isOn()) return;
    // The reply's room is the one that opens, but the row changed below is the parent's, since
    // replies live inside it. Opening a reply with 2 unread out of 5 takes 2 off the list's count
    // and leaves the parent with 3.
    const opened = reply ?? thread;
    // A missing or unreadable count becomes NaN, which the fallback turns into 0.
    const unread = Number(opened.unreadCount) || 0;
    this.list.uncount(unread);
    this.list.change(thread.chatroomId, (row) => afterOpening(row, reply));
    this.shared.roomID.set(Number(opened.chatroomId));
    if (unread) this.tellPatient(opened);
    this.report(opened);
    await this.navCtrl.navigateForward(['chat', opened.chatroomId], {
      relativeTo: this.route,
      // The slide is over before a frame can show it, yet would have the whole inbox painted again.
      animated: false,
      queryParams: { createdBy: opened.createdby, displayName: opened.chatWithName },
    });
  });

  async toggleReplies(thread: InboxThread): Promise<void> {
    // A second tap while replies are being fetched is ignored, so one row never has two fetches
    // under way from here.
    if (this.selection.isOn() || thread.loadingChild) return;
    const { chatroomId } = thread;
    // Merges the fields into the row as it is at that moment, so changes that arrive during the
    // fetch are not overwritten.
    const set = (fields: Partial<InboxThread>) =>
      this.list.change(chatroomId, (row) => ({ ...row, ...fields }));
    // Replies already fetched are only folded or unfolded. Once afterReading has dropped them, the
    // next tap fetches them again.
    if (thread.maskedReplyMessages) return set({ childExpanded: !thread.childExpanded });

    set({ childExpanded: true, loadingChild: true });
    const answer = await this.failures.answerOf(
      this.store.fetchReplyMessagesofMasked(chatroomId, this.list.isArchived),
    );
    // Without an answer the row folds up again and keeps its unread count, because spreading a
    // falsy value adds no fields. The missing replies let the next tap try again.
    set({
      loadingChild: false,
      childExpanded: !!answer,
      ...(answer && { unreadCount: 0, maskedReplyMessages: answer.message }),
    });
  }

  /** A patient who waits for an answer hears that somebody is reading. */
  private tellPatient(thread: InboxThread): void {
    const { userid = '', sent = 0, chatroomId: chatroomid } = thread;
    // Ids are compared as text, so 34 and '34' count as the same user.
    const isOwn = String(userid) === String(this.shared.userData()?.userId);
    if (isOwn || String(thread.grp) !== String(AppConstants.patientGroupId)) return;
    this.push.confirmReviewPushNotification({ ...thread, chatroomid, userid, sent });
  }

  /**
   * This gets the thread as it was when tapped, so the details still hold the unread count that
   * the list has already cleared.
   */
  private report(thread: InboxThread): void {
    const { chatroomId, chatWith: user, chatWithUserId: userId, displayName = '' } = thread;
    const activityContent = `${displayName} (${userId})`;
    this.activity.trackOpening({
      type: ActivityNames.messaging,
      name: ActivityNames.startChatSession,
      des: {
        data: { activityContent, user, userId, chatroomId, details: JSON.stringify(thread) },
        desConstant: ActivityNames.startChatSessionDes,
      },
      linkageId: chatroomId,
    });
  }
}
