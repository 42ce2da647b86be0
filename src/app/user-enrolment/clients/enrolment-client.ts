import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { environment } from '../../../environments/environment';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { formatCalendarDay } from '../../core/helpers/dates';
import { HttpService } from '../../core/http/http-service';
import { toldIfUnanswered } from '../../core/interceptors/app-http-interceptor';
import type {
  EnrollReply,
  MiddlewareReply,
  ReferralCodesReply,
  RegisterUserData,
  StoreSubmissionRequest,
} from '../enrolment.records';
import type { Identity } from '../flows/same-person';

/** For what comes before the invitation: who found it done would take the person for invited. */
export const notYetInvited = toldIfUnanswered('ERROR_MESSAGES.INVITATION_NOT_SENT');

/** The requests that turn a filled form into an invitation. */
@Service()
export class EnrolmentClient {
  private readonly http = inject(HttpService);

  /** Families share an address, so it takes the name and the birth date to count a person's own. */
  countInvitations(
    email: string,
    { firstName, lastName, dob }: Identity,
  ): Observable<{ count?: number | string }> {
    const birthDate = formatCalendarDay(dob, AppConstants.dateFormat.MMMDYYYY);
    const record = { email, firstName, lastName, birthDate };
    return this.postAsForm(ApiEndpoints.inviteExistsWrapper, record);
  }

  getReferralCodes(): Observable<ReferralCodesReply> {
    return this.http.doPost({ endpoint: ApiEndpoints.referralCodesWrapper, payload: {} });
  }

  enroll(data: RegisterUserData, referralCodes: string): Observable<EnrollReply> {
    return this.postAsForm(ApiEndpoints.enrollWrapper, { data, referralCodes }, notYetInvited);
  }

  prescribe(payload: EnrollReply): Observable<MiddlewareReply> {
    const apiUrl = environment.webhookMiddleware + ApiEndpoints.prescribe;
    // The check before the next try counts the open invitations.
    const context = toldIfUnanswered('ERROR_MESSAGES.INVITATION_MAY_BE_SENT');
    return this.http.doPostByUrl({ apiUrl, payload, hasAuthToken: true, context });
  }

  storeSubmission(payload: StoreSubmissionRequest): Observable<string> {
    return this.http.doPost({
      endpoint: ApiEndpoints.formsWrapper,
      payload,
      responseType: 'text',
      skipErrorHandling: true,
    });
  }

  /** These endpoints read JSON text under the content type of a form. */
  private postAsForm<Reply>(
    endpoint: string,
    record: object,
    context?: HttpContext,
  ): Observable<Reply> {
    const payload = JSON.stringify(record);
    return this.http.doPost({ endpoint, payload, contentType: 'form', context });
  }
}
