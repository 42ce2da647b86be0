/*
 * Turns what happens to the opened link into entries of the activity log: a broken link, the first
 * hit, a refused login and the steps to a page. The link is read once, when the instance is made,
 * and the entries name it by its flow, its notification id or its token's digest.
 */
import { Injectable, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { TextService } from '../../core/ui/text-service';
import { digestOf } from './link-digest';
import { OpenedLink } from './opened-link';

/** What the activity log hears of a link. Its token opens a session, so a digest stands in for it. */
@Injectable()
export class LinkActivities {
  private readonly activity = inject(ActivityService);
  private readonly link = inject(OpenedLink).link;
  private readonly texts = inject(TextService);

  /**
   * Must stay below `link`, since field initialisers run in order. Undefined for a notification or
   * broken link.
   */
  private readonly token = this.link.kind === 'token' ? digestOf(this.link.token) : undefined;

  trackBrokenLink(): void {
    const applessFlow = this.link.flow;
    const desConstant =
      applessFlow === 'general'
        ? ActivityNames.authGuardSessionApplessDes
        : ActivityNames.linkBrokenDes;
    this.activity.trackActivity({
      name: ActivityNames.pageNavigation,
      des: { data: { applessFlow }, desConstant },
    });
  }

  trackAppLessMagicLinkAccess(): void {
    // A notification link is linked by its id. For a token link this is undefined, so `linkageId`
    // below falls back on the digest.
    const notificationId = this.link.kind === 'notification' ? this.link.id : undefined;
    this.activity.trackOpening({
      type: ActivityNames.appless,
      name: ActivityNames.urlFirstHit,
      des: {
        data: { flow: this.link.flow, token: this.token, notificationId },
        desConstant: notificationId
          ? ActivityNames.applessPageDescId
          : ActivityNames.applessPageDesc,
      },
      linkageId: notificationId ?? this.token,
    });
  }

  /**
   * The message is translated first, so the log gets words instead of a key. An empty display name
   * gives way to the digest.
   */
  trackErrorLogin(message: string, displayName?: string): void {
    this.activity.trackActivity({
      type: ActivityNames.userAccess,
      name: ActivityNames.authException,
      des: {
        data: { userName: displayName || this.token, message: this.texts.translate(message) },
        desConstant: ActivityNames.authExceptionDescription,
      },
      linkageId: this.token,
    });
  }

  /** A step leads to a form or a page, for which the user waits. */
  trackStep(desConstant: string, data: Record<string, unknown> = {}): void {
    // `data` is spread last and wins over `flow` and `token`: a raw token under that name would
    // replace the digest.
    this.activity.trackOpening({
      type: ActivityNames.appless,
      name: ActivityNames.pageNavigation,
      des: { data: { flow: this.link.flow, token: this.token, ...data }, desConstant },
      linkageId: this.token,
    });
  }
}
