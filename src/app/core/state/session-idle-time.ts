import { Service, inject } from '@angular/core';
import { IdleTime } from '../helpers/idle-time';
import { SharedService } from './shared-service';

/** For what a session needs soon, though its first page comes before it. */
@Service()
export class SessionIdleTime {
  private readonly idle = inject(IdleTime);
  private readonly shared = inject(SharedService);

  /** Does the work in the next idle moment, unless the session has ended by then. */
  async use(work: () => void): Promise<void> {
    const session = this.shared.endedSessions;
    await this.idle.next();
    if (session === this.shared.endedSessions) work();
  }
}
