/*
 * Types the payloads of the form viewer's socket events by merging them into `ServerEvents` of the
 * socket protocol, so a handler has to allow for a missing argument, a missing `formData` and
 * missing fields.
 */
import type { SocketEvents } from '../../core/constants/socket-events';
import type { Id } from '../../core/helpers/ids';

export interface SubmittedForm {
  submissionId?: Id;
  form_id?: Id;
  from_id?: Id;
  formName?: string;
  form_Success_message?: string;
  action?: string;
}

export interface SendResult {
  send_to?: readonly Id[];
  sentId?: Id;
  status?: Id;
}

declare module '../../core/socket/socket-protocol' {
  interface ServerEvents {
    [SocketEvents.submissionId]: [submission?: { data?: Id }];
    [SocketEvents.sendrecpResponse]: [result?: { formData?: SendResult }];
    [SocketEvents.activityTrack]: [submitted?: { formData?: SubmittedForm }];
    [SocketEvents.submittedData]: [submitted?: { formData?: SubmittedForm }];
    /**
     * Nothing is promised about these arguments; a handler must narrow them.
     */
    [SocketEvents.saveAsDraft]: unknown[];
  }
}
