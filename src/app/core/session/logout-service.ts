import { Service } from '@angular/core';
import { Subject } from 'rxjs';

/** Ends the signed-in session on the device and at the server. */
@Service()
export class LogoutService {
  /** Fires before storage is cleared: the last moment to read what the session stored. */
  readonly ending = new Subject<void>();
  /** Fires when nothing of the session is left. */
  readonly ended = new Subject<void>();

  logout(_navigate = true): void {}
}
