import { Service, inject } from '@angular/core';
import { Observable, catchError, map, of, switchMap, throwError } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { HttpService } from '../../core/http/http-service';
import { AlternateContactSaveReply, AlternateContactsClient } from '../../patients';
import type {
  AlternateContactSaveRequest,
  MiddlewareReply,
  NotificationEmailData,
  NotificationEmailReply,
} from '../enrolment.records';
import { notYetInvited } from './enrolment-client';

/** Ties alternate contacts to patients, and asks them whether they agree. */
@Service()
export class ContactLinkClient {
  private readonly http = inject(HttpService);
  private readonly contacts = inject(AlternateContactsClient);

  /** A new relation is followed by the notification, whose reply then takes the save's place. */
  createAlternateContact(
    request: AlternateContactSaveRequest,
  ): Observable<AlternateContactSaveReply & MiddlewareReply> {
    const { action, patientId, contactId, tokenId } = request;
    const isInvitation = action === 'insertRelation';
    const context = isInvitation ? notYetInvited : undefined;
    return this.contacts.saveAlternateContact(request, context).pipe(
      switchMap((reply) => {
        if (!isInvitation) return of(reply);
        if (reply?.status !== AppConstants.statusSuccess)
          return throwError(() => refusalOfLink(reply));
        return this.sendNotificationEmail({
          patientId: Number(patientId),
          recipientId: Number(contactId),
          tokenId,
        });
      }),
    );
  }

  /** A refusal fails like a lost request, for the caller to tell of both. */
  sendNotificationEmail(
    data: NotificationEmailData,
    action: 'send' | 'reject' = 'send',
  ): Observable<MiddlewareReply> {
    return this.http
      .doPost<NotificationEmailReply | null>({
        endpoint: ApiEndpoints.sendNotificationEmail,
        version: AppConstants.apiVersions.apiV5,
        payload: { data, action },
        skipErrorHandling: true,
      })
      .pipe(
        catchError((body: unknown) => throwError(() => failureOf(body))),
        map((reply) => {
          if (!reply?.success) throw failureOf(reply);
          return { result: [reply.data] };
        }),
      );
  }
}

/** The clinic's servers know why the contact can't be asked, and trying again would not help. */
function refusalOfLink(reply: AlternateContactSaveReply | null): { message?: string } {
  return {
    message: reply?.alternateUserExists ? 'MESSAGES.IS_CONTACT_OF_PATIENT' : reply?.error,
  };
}

/** An error body as `Failures` reads it, which takes any text for one that was shown already. */
function failureOf(body: unknown): unknown {
  if (typeof body === 'string') return navigator.onLine ? {} : body;
  // No answer has come, and a second try sends a second mail.
  if (body instanceof Error) return { message: 'ERROR_MESSAGES.MAY_HAVE_WORKED' };
  const message = (body as NotificationEmailReply | null)?.status?.message;
  return message ? { message } : body;
}
