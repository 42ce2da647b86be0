import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { SocketEvents } from '../../core/constants/socket-events';
import type { Id } from '../../core/helpers/ids';
import { HttpService } from '../../core/http/http-service';
import {
  CALLER_SHOWS_FAILURE,
  toldIfUnanswered,
} from '../../core/interceptors/app-http-interceptor';
import { SocketService } from '../../core/socket/socket-service';
import { SharedService } from '../../core/state/shared-service';
import type { NotifiedRecipient } from './form-sender.events';

export interface SendFormPayload {
  form_id: Id;
  /** User ids; who acts for a patient is named by their own id, "--" and the patient's. */
  recipients: readonly Id[];
  /** Tag ids, joined by commas. */
  tagRecipients: string | boolean;
  formSubmissionId: Id;
  message?: string;
  siteIds?: string;
  formSendMode?: string;
  /** When it is set, the recipients get a link. */
  applessMode?: Id;
  staffFacing?: string;
  sendForm?: 1;
  savedDraftID?: Id;
  bottombtn?: 0;
  callbackURL?: string;
  formUniqueId?: string;
  formSendingSource?: string;
  formType?: string;
  useragent?: string;
  practitioner?: 1;
  practitionerAssociatePatient?: readonly Id[];
  /** The patient's stay, at clinics that keep forms apart by it. */
  admissionId?: Id;
  /** Who gets a copy of the completed form: user ids, joined by commas. */
  copyOfRecipient?: string;
}

export interface ResendFormPayload {
  form_id: Id;
  recipients: readonly [Id];
  previousSendId: Id;
  formSendMode: string;
  resend: true;
}

export interface SentFormInfo {
  /** The recipients' user ids. */
  send_to?: readonly Id[];
  formSendMode?: string;
  applessMode?: Id;
  sentId?: Id;
}

export interface SendFormAnswer extends SentFormInfo {
  /** "true" on success. */
  success?: string;
  status?: Id;
}

/** Sends forms, and tells the servers and the recipients' apps of it. */
@Service()
export class FormSender {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);
  private readonly socket = inject(SocketService);

  sendFormToRecipients(
    payload: SendFormPayload | ResendFormPayload,
  ): Observable<SendFormAnswer | null> {
    const isReminder = 'resend' in payload;
    const endpoint = isReminder ? ApiEndpoints.resendFormToRecipients : ApiEndpoints.sendForm;
    // A reminder may go out twice, but a form would have to be filled in twice.
    const mayBeSent = toldIfUnanswered('ERROR_MESSAGES.FORM_MAY_BE_SENT');
    const context = mayBeSent.set(CALLER_SHOWS_FAILURE, true);
    return this.http.doPost({ endpoint, payload, ...(!isReminder && { context }) });
  }

  /** Asks the server to remind those who leave the form unread. */
  reminderForForm(payload: {
    recipients: readonly NotifiedRecipient[];
    otherData: object;
  }): Observable<unknown> {
    return this.http.doPost({
      endpoint: ApiEndpoints.initiateFormReminder,
      payload,
      loader: false,
      skipErrorHandling: true,
    });
  }

  formPolling(info: SentFormInfo): void {
    const user = this.shared.userData();
    this.socket.emitEvent(SocketEvents.sendFormsToRecipients, [
      ...this.notifiedRecipients(info),
      {
        username: user?.userName,
        displayname: user?.displayName,
        userid: user?.userId,
        roleId: user?.roleId,
        mobile: user?.['mobile'],
        countryCode: user?.['countryCode'],
      },
    ]);
  }

  /** The recipients as socket notices, pushes and reminders name them. */
  notifiedRecipients(info: SentFormInfo): NotifiedRecipient[] {
    const user = this.shared.userData();
    return (info.send_to ?? []).map((userid) => ({
      userid,
      senderId: user?.userId,
      organizationMasterId: user?.organizationMasterId,
      formSendMode: info.formSendMode,
      applessMode: info.applessMode,
      sentId: info.sentId,
    }));
  }
}
