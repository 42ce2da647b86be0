import { DOCUMENT, Service, inject } from '@angular/core';
import { Subject } from 'rxjs';
import { SharedService } from '../state/shared-service';
import { isVirtualSession } from '../storage/web-storage';
import { setLogoutMessage } from './logout-message';
import { SessionService } from './session-service';

/** Holds the whole second at which somebody last used the session, and whose it is. */
const noteKey = 'lastSessionUse';

/**
 * The tabs of a browser share one session. So a tab that lies idle must not end it for the one that
 * its user works in, and whoever signs out in one tab is signed out in all.
 */
@Service()
export class SessionTabs {
  private readonly session = inject(SessionService);
  private readonly shared = inject(SharedService);
  private readonly window = inject(DOCUMENT).defaultView!;

  /** The user has signed out in another tab, and this one is about to start afresh. */
  readonly endedElsewhere = new Subject<void>();

  /** Called once at start. */
  follow(): void {
    // Browsers tell this to all tabs but the one that made the change.
    this.window.addEventListener('storage', ({ key, oldValue, newValue }) => {
      if (key !== noteKey || newValue !== null || !this.isOwn(oldValue)) return;
      this.endedElsewhere.next();
      // A fresh start leaves nothing of the user here, and takes up the session of who came since.
      this.session.resetSessionStorage();
      setLogoutMessage({ message: 'MESSAGES.SESSION_ENDED_IN_TAB' });
      this.window.location.reload();
    });
  }

  recordActivity(second: number): void {
    const user = this.user();
    if (user) localStorage.setItem(noteKey, `${second} ${user}`);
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
  signOut(): void {
    if (!this.user()) return;
    this.recordActivity(0);
    localStorage.removeItem(noteKey);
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
