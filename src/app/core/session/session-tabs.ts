import { DOCUMENT, Service, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { parseJson } from '../helpers/json';
import { SharedService } from '../state/shared-service';
import { getStorageItem, isVirtualSession, setStorageItem } from '../storage/web-storage';
import { SessionLosses } from '../unsent/session-losses';
import { UnsavedInput } from '../unsent/unsaved-input';
import { LogoutMessage, setLogoutMessage } from './logout-message';
import { SessionService } from './session-service';

/**
 * Holds the whole second at which somebody last used the session, and whose it is. A sign-out adds
 * what the login page has to tell about it. As with the token, each tab has a copy of its own: the
 * other tabs may be another user's.
 */
const noteKey = 'lastSessionUse';

/**
 * The tabs of a browser share one session. So a tab that lies idle must not end it for the one that
 * its user works in, and whoever signs out in one tab is signed out in all.
 */
@Service()
export class SessionTabs {
  private readonly session = inject(SessionService);
  private readonly shared = inject(SharedService);
  private readonly unsaved = inject(UnsavedInput);
  private readonly losses = inject(SessionLosses);
  private readonly window = inject(DOCUMENT).defaultView!;

  /** The user has signed out in another tab, and this one is about to start afresh. */
  readonly endedElsewhere = new Subject<void>();

  /** Called once at start. */
  follow(): void {
    // Browsers tell this to all tabs but the one that made the change.
    this.window.addEventListener('storage', ({ key, oldValue, newValue }) => {
      if (key !== noteKey || newValue !== null || !this.isOwn(oldValue)) return;
      const { hasLostInput } = this.losses.inThisTab();
      this.endedElsewhere.next();
      // A fresh start leaves nothing of the user here, and takes up the session of who came since.
      this.session.resetSessionStorage();
      const text = oldValue.split(' ').slice(2).join(' ');
      const notice = parseJson<LogoutMessage>(text) || { message: '' };
      // Who chose to leave was given no reason there.
      const message = notice.message || 'MESSAGES.SIGNED_OUT_IN_TAB';
      setLogoutMessage({ ...notice, message, hasLostInput });
      this.unsaved.release();
      // Until the new start, the servers' refusals would end the session again, for another reason.
      this.shared.forgetSession();
      this.window.location.reload();
    });
  }

  recordActivity(second: number): void {
    const user = this.shared.userData();
    if (user) setStorageItem({ key: noteKey, value: `${second} ${user.userId}` });
  }

  /** 0 when no tab has noted any. */
  lastActivity(): number {
    const note = localStorage.getItem(noteKey);
    return this.isOwn(note) ? parseInt(note) : 0;
  }

  /**
   * Signs the other tabs out. That the store is emptied tells them nothing: a tab also does that when
   * it could not take the session up at its start.
   */
  signOut(notice?: LogoutMessage): void {
    const user = this.user();
    if (!user) return;
    localStorage.setItem(noteKey, `0 ${user} ${notice ? JSON.stringify(notice) : ''}`);
    localStorage.removeItem(noteKey);
  }

  /** Whether a new tab would open for somebody else than this tab's user. */
  areAnothers(): boolean {
    const note = localStorage.getItem(noteKey);
    return note !== null && note.split(' ')[1] !== String(this.shared.userData()?.userId);
  }

  /** The id of the user whose token this tab would take up at a start. */
  lastUser(): string | undefined {
    return getStorageItem(noteKey).split(' ')[1];
  }

  /** Another tab may hold another user by now. */
  private isOwn(note: string | null): note is string {
    return note !== null && note.split(' ')[1] === this.user();
  }

  /** A session that a partner or a link opened is its tab's alone. */
  private user(): string | undefined {
    const user = this.shared.userData();
    return user && !isVirtualSession() ? String(user.userId) : undefined;
  }
}
