import { Service, signal } from '@angular/core';
import { Subject } from 'rxjs';

/** Ends a session that nobody uses: the countdown, its popover, and what follows at zero. */
@Service()
export class SessionTimeout {
  /** Minutes without activity after which the session ends. */
  sessionTimeout = 10;
  /** Seconds of the countdown before that. */
  warningTimeout = 30;
  /** The countdown popover is open. */
  readonly sessionModal = signal(false);
  isAppMinimize = false;
  /** Whole seconds since 1970. */
  userLastActivityTimeStamp = 0;
  /** The session expired over a form in the in-app browser, which is being saved as a draft. */
  readonly sessionTimedOutInInappBrowser = signal(false);
  /** The app came back to the foreground. */
  readonly resumed = new Subject<void>();

  /** Follows the idle watch; called once at start. */
  setSessionTimeout(): void {}

  /** Reads the tenant's times and starts the watch anew; called at every sign-in. */
  setSessionTimeoutTime(): void {}

  resetSessionTimeout(_restart = true): void {}

  setidleTimeStamp(): void {}

  pause(): void {}

  resume(): void {}

  executeSaveAsDraft(_retriesLeft = 3): void {}

  closeInAppOnSessionTimeout(_draftSaved = false, _kind = 'forms'): void {}
}
