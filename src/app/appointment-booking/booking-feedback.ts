import { Service, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { escapeHtml } from '../core/helpers/escape-html';
import { ErrorReporter } from '../core/http/error-reporter';
import { BusyOverlay } from '../core/state/busy-overlay';
import { CommonService } from '../core/ui/common-service';
import type { BookingApiReply } from './booking.records';

export const somethingWentWrong = 'ERROR_MESSAGES.SOMETHING_WENT_WRONG';

const messageId = 'booking-message';

export const succeeded = (reply: BookingApiReply) => reply.status === 'SUCCESS';

/** How a booking tells the visitor that it waits, and what came of it. */
@Service()
export class BookingFeedback {
  private readonly common = inject(CommonService);
  private readonly errors = inject(ErrorReporter);
  private readonly overlay = inject(BusyOverlay);

  constructor() {
    // Or the first message would be that of a lost connection, which can't be fetched any more.
    this.common.preloadOverlays().catch(() => undefined);
  }

  /** A translation key or a server's own words. Failures too leave by themselves once they were read. */
  tell(text: string): void {
    this.common.showMessage(escapeHtml(text), { id: messageId, autoDismissTimeOut: 5000 });
  }

  /**
   * The reply, or nothing after a failure, of which the visitor has then been told once.
   * @param isAwaited says at the reply whether a failure still is any news to the visitor
   */
  async replyOf<Reply>(
    call: Observable<Reply | null>,
    isAwaited = () => true,
  ): Promise<Reply | undefined> {
    // What an earlier try came to would stand over the outcome of this one, also on the next page.
    this.common.dismissPopover(messageId);
    try {
      const reply = await firstValueFrom(call);
      if (!reply && isAwaited()) this.tell(somethingWentWrong);
      return reply ?? undefined;
    } catch (error) {
      if (!isAwaited()) return undefined;
      // Calls from an offline device fail with the text that the interceptor has shown. One that was
      // on its way when the connection broke has none.
      const isTold = !navigator.onLine && typeof error === 'string';
      if (!isTold) this.errors.handleErrorWithToast(error, (text) => this.tell(text));
      return undefined;
    }
  }

  /** The same, behind the app's loader. */
  waitFor<Reply>(
    call: Observable<Reply | null>,
    isAwaited?: () => boolean,
  ): Promise<Reply | undefined> {
    return this.overlay.during(this.replyOf(call, isAwaited));
  }
}
