import { Service, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { BusyOverlay } from '../core/state/busy-overlay';
import { Attempts } from '../core/ui/attempts';
import { CommonService } from '../core/ui/common-service';
import { Failures } from '../core/ui/failures';
import type { BookingApiReply } from './booking.records';

export const succeeded = (reply: BookingApiReply) => reply.status === 'SUCCESS';

/** Waits for the booking's server, which the interceptor leaves to its caller. */
@Service()
export class BookingFeedback {
  private readonly attempts = inject(Attempts);
  private readonly failures = inject(Failures);
  private readonly overlay = inject(BusyOverlay);

  constructor() {
    // Or the first message would be that of a lost connection, which can't be fetched any more.
    inject(CommonService)
      .preloadOverlays()
      .catch(() => undefined);
  }

  /**
   * The reply, or nothing after a failure, of which the visitor has then been told once.
   * @param isNews says at the reply whether a failure still is any to the visitor
   */
  async replyOf<Reply>(
    call: Observable<Reply | null>,
    isNews = () => true,
  ): Promise<Reply | undefined> {
    const attempt = this.attempts.current();
    try {
      const reply = await firstValueFrom(call);
      if (!reply && isNews()) this.failures.show(undefined, attempt);
      return reply ?? undefined;
    } catch (error) {
      if (isNews()) this.failures.tell(error, attempt);
      return undefined;
    }
  }

  /** The same, behind the app's loader. */
  waitFor<Reply>(
    call: Observable<Reply | null>,
    isNews?: () => boolean,
  ): Promise<Reply | undefined> {
    return this.overlay.during(this.replyOf(call, isNews));
  }
}
