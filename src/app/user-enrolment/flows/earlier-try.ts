/*
 * Remembers in a form's sent what was last submitted for a person, so that a further save changes
 * that record instead of adding one. find comes before save: it settles which id the request
 * should carry, looking the person up on the server when the last answer was lost. save then
 * stores the request and renews sent for the next round.
 */
import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable, map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { formatCalendarDay } from '../../core/helpers/dates';
import { Failures } from '../../core/ui/failures';
import { UserClient } from '../clients/user-client';
import type {
  UserCheckRequest,
  VirtualUserReply,
  VirtualUserRequest,
  WireId,
} from '../enrolment.records';
import { EnrolmentDialogs } from './enrolment-dialogs';
import { existedAlready, idOfCreated, isSuccess, nameWithBirth } from './invitation';

export interface PersonForm {
  /** Whom it has stored, or may have stored: without an answer there is no id yet. */
  sent?: VirtualUserRequest;
}

export function nameOfSent({ firstname: firstName, lastname: lastName, dob }: VirtualUserRequest) {
  return nameWithBirth({ firstName, lastName }, dob);
}

export function patientCheck({
  firstname,
  lastname,
  dob,
}: Pick<VirtualUserRequest, 'firstname' | 'lastname' | 'dob'>): UserCheckRequest {
  return {
    firstname,
    lastname,
    dob: formatCalendarDay(dob, AppConstants.dateFormat.dmy),
    operation: AppConstants.operationCheck,
    inviteChecking: true,
  };
}

/** Keeps a form from storing a second person when somebody corrects the first and saves again. */
@Service()
export class EarlierTry {
  private readonly users = inject(UserClient);
  private readonly failures = inject(Failures);
  private readonly dialogs = inject(EnrolmentDialogs);

  /** The id of the record to change, empty for a new one; nothing if the user doesn't go on. */
  async find(form: PersonForm, request: VirtualUserRequest): Promise<WireId | undefined> {
    const { sent } = form;
    const known = request.virtualPatientId || sent?.virtualPatientId;
    // An empty string means a new record and undefined means stop, so callers have to compare with
    // undefined and not test for truth.
    if (known || !sent) return known || '';
    const found = await this.failures.answerOf(this.lookUp(sent));
    if (!found) return undefined;
    // Where the user declines, sent stays as it was, and the next find asks the server again.
    if (found.id && !(await this.dialogs.askToGoOn(nameOfSent(sent)))) return undefined;
    form.sent = found.id ? { ...sent, virtualPatientId: found.id } : undefined;
    return found.id ?? '';
  }

  async save(
    form: PersonForm,
    request: VirtualUserRequest,
    context?: HttpContext,
  ): Promise<VirtualUserReply | undefined> {
    const reply = await this.failures.answerOf(this.users.createVirtualUser(request, context));
    // A record that existed already was not made by this request, so its id is not taken over.
    const isMade = reply && isSuccess(reply) && !existedAlready(reply);
    const virtualPatientId = request.virtualPatientId || (isMade && idOfCreated(reply)) || '';
    // No reply keeps the request with whatever id it had, a known id keeps it as a record to
    // change, and a refusal without an id forgets it, so the next try starts anew.
    form.sent = !reply || virtualPatientId ? { ...request, virtualPatientId } : undefined;
    return reply;
  }

  private lookUp(sent: VirtualUserRequest): Observable<{ id?: WireId }> {
    const { firstname, lastname, email = '', cell: mobile = '' } = sent;
    // Staff and partners are looked up by name, e-mail address and mobile number, patients by name
    // and birth date.
    if (sent.userType !== 'patient') {
      const person = { firstName: firstname, lastName: lastname, email, mobile };
      return this.users.checkStaffExist(person).pipe(map(({ uid: id }) => ({ id })));
    }
    return this.users
      .checkPatientForCaregiver(patientCheck(sent))
      .pipe(map(({ userExist, data }) => ({ id: userExist ? data?.userid : undefined })));
  }
}
