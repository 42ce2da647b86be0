import { Service, inject } from '@angular/core';
import { storageKeys } from '../../core/constants/storage-keys';
import { SessionTimeout } from '../../core/session/session-timeout';
import { TabSession } from '../../core/session/tab-session';
import type { UserData } from '../../core/state/user-data';

/** A session of this tab only: whoever else uses the device stays signed in. */
@Service()
export class GuestSession {
  private readonly sessionTimeout = inject(SessionTimeout);
  private readonly tab = inject(TabSession);

  open(guest: UserData): void {
    this.tab.hold(guest);
    sessionStorage.removeItem(storageKeys.vidyoToken);
    this.tab.admit();
    this.sessionTimeout.setSessionTimeoutTime();
  }
}
