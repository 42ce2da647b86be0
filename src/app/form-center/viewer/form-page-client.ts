/*
 * Makes the three requests behind the viewer: whether a form was submitted, the ticket and
 * parameters for its page, and its submitted answers. FormOpener takes undefined as a failure and
 * offers a retry, so "no submission" needs a value of its own, null. The parameters come from
 * formRequest, and the ticket has to be fetched before they can be built.
 */
import { Service, inject } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import { environment } from '../../../environments/environment';
import { BrandService } from '../../core/config/brand-service';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { isPresent } from '../../core/helpers/blank';
import { HttpService } from '../../core/http/http-service';
import { SharedService } from '../../core/state/shared-service';
import { Failures } from '../../core/ui/failures';
import type { StructuredForm } from './details/form-details';
import { type EmbedPage, formRequest } from './embed-address';
import { sentIdOf, submittedCheckOf } from './viewer-rules';
import type { OpenForm } from './viewer-state';

/** What the viewer asks the servers. Each call answers nothing after a failure. */
@Service()
export class FormPageClient {
  private readonly brand = inject(BrandService);
  private readonly failure = inject(Failures);
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  /**
   * The id of the submission, or null while there is none.
   * With `quietly` nobody hears of a failure: the user has not asked for the check.
   */
  async checkFormSubmitted(
    open: OpenForm,
    { quietly = false } = {},
  ): Promise<number | string | null | undefined> {
    const request = this.http
      .doPost<{ form_submission_id?: number | string } | null>({
        endpoint: ApiEndpoints.checkFormSubmited,
        payload: submittedCheckOf(open),
        loader: false,
        skipErrorHandling: quietly,
      })
      // An empty answer names no submission.
      .pipe(map((submitted) => submitted || {}));
    // Quietly, a rejection becomes undefined right here; otherwise Failures deals with it.
    const answer = quietly
      ? await firstValueFrom(request).catch(() => undefined)
      : await this.failure.answerOf(request);
    // An empty reply has become {} and gives null, while a failed call stays undefined. FormOpener
    // opens the page for the first and offers a retry for the second.
    return answer && (isPresent(answer.form_submission_id) ? answer.form_submission_id : null);
  }

  async embedPage(open: OpenForm): Promise<EmbedPage | undefined> {
    // The brand's own server goes before the general one. The address ends in "/", so the first
    // character of the endpoint is cut off when the two are joined.
    const base = this.brand.brandConfig()?.machFormUrl ?? environment.machFormUrl;
    const answer = await this.failure.answerOf(
      this.http.doPostByUrl<{ ticket?: string }>(
        {
          apiUrl: base + ApiEndpoints.machformAuthentication.slice(1),
          payload: { formId: open.formId, sentId: sentIdOf(open.form) },
        },
        true,
      ),
    );
    // A reply without a ticket counts as a failure, because the page could not be opened with it.
    if (!answer?.ticket) return undefined;
    // The base goes along, so that the page is loaded from the server that issued the ticket.
    return { base, formReq: formRequest(open, answer.ticket, this.shared.socketClientId()) };
  }

  structuredFormData({ formId }: OpenForm, submissionId: number | string) {
    return this.failure.answerOf(
      this.http.doPost<StructuredForm>({
        endpoint: ApiEndpoints.structuredFormData,
        payload: {},
        extraParams: { formId, submissionId },
        loader: false,
      }),
    );
  }
}
