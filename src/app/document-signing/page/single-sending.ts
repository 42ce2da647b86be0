import { Injectable, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { isSameRecord } from '../../core/helpers/objects';
import { isUnanswered } from '../../core/http/request-failure';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { Failures } from '../../core/ui/failures';
import type { SignatureRequest } from '../../document-center';
import { refusalText, showDoubt } from './refusal-text';

/** Sends the page's document, which the server takes only once, and refuses from then on. */
@Injectable()
export class SingleSending {
  private readonly failures = inject(Failures);
  private readonly overlay = inject(BusyOverlay);

  /** What was sent when a try first ended in doubt: the server has it as pictures, if at all. */
  private inDoubt?: object;
  /** The last try found what an earlier one had sent, and the user has changed something since. */
  lacksChanges = false;

  /**
   * The request as the server has it then, or nothing when no answer has come, which the user is told.
   * Rejects with what the server says against it.
   * @param findDone finds the request if the server has taken it already. Unless a try was left
   * `inDoubt`, the server has refused what this page sent.
   */
  async send<Request extends SignatureRequest>(
    sent: object,
    reply: Observable<Request | null>,
    findDone: (inDoubt: boolean) => Promise<Request | undefined>,
  ): Promise<Request | undefined> {
    let isFound = false;
    const request = await this.overlay.during(
      firstValueFrom(reply).catch(async (error: unknown) => {
        if (isUnanswered(error)) this.inDoubt ??= sent;
        // A server can also fail when it has taken the document.
        const done = await findDone(!!this.inDoubt || !refusalText(error)).catch(() => {
          this.inDoubt ??= sent;
          return undefined;
        });
        if (!done) throw error;
        isFound = true;
        return done;
      }),
    );
    if (request === undefined) return void showDoubt(this.failures);
    if (!Number(request?.id)) throw new Error('The server has not taken the document.');
    this.lacksChanges = isFound && !isSameRecord(this.inDoubt ?? sent, sent);
    this.inDoubt = undefined;
    return request ?? undefined;
  }
}
