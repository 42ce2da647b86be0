import { Service, inject } from '@angular/core';
import { ActivityService } from '../../core/activity/activity-service';
import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { SessionService } from '../../core/session/session-service';
import { SessionTabs } from '../../core/session/session-tabs';
import { TabSession } from '../../core/session/tab-session';
import type { UserData } from '../../core/state/user-data';

/** Makes a link's user the user of this tab, in two steps with the check between them. */
@Service()
export class LinkSession {
  private readonly activity = inject(ActivityService);
  private readonly session = inject(SessionService);
  private readonly tab = inject(TabSession);
  private readonly tabs = inject(SessionTabs);

  setupUserData(record: UserData): UserData {
    const user = { ...record, userName: record.username, appLessSession: true };
    this.activity.forgetHistory();
    // An earlier link in this tab may have left the marks of a passed check. Messages that wait or
    // are half written are read by their writer only, who may be this user.
    this.session.resetSessionStorage([storageKeys.failedMessages, storageKeys.drafts]);
    this.tab.hold(user);
    return user;
  }

  /** Adds what the servers tell of the user only after the check. */
  complete(record: UserData): void {
    this.session.userData.update(
      (user) => user && { ...user, ...record, userName: record.username ?? user.userName },
    );
  }

  /**
   * An enrolled user who follows a message link is signed in as usual, but never in the place of
   * somebody who uses this browser.
   */
  admit(): void {
    const isSignedIn = this.session.applessMessagingFlow() && !this.session.userData()?.isVirtual;
    this.tab.admit(!isSignedIn || this.tabs.areAnothers());
  }

  /** From here on the person's own page is where Back leads. After a reload the link opens it again. */
  openHome(link: string): void {
    sessionStorage.setItem(storageKeys.appLessHomeLink, link);
    sessionStorage.setItem(storageKeys.appLessHomeLoggedIn, AppConstants.trueAsString);
  }
}
