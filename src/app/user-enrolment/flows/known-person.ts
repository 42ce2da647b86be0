import type { HttpContext } from '@angular/common/http';
import { Service, WritableSignal, inject } from '@angular/core';
import { map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameId } from '../../core/helpers/ids';
import { Failures } from '../../core/ui/failures';
import { findCountry } from '../../shared-ui/country/find-country';
import { UserClient } from '../clients/user-client';
import type {
  DuplicateUser,
  VirtualUserReply,
  VirtualUserRequest,
  WireId,
} from '../enrolment.records';
import { PersonDraft, PersonFields, clearUntyped, emptyPerson } from '../fields/person-draft';
import { removeDeletedUsers } from './duplicate-rules';
import { EnrolmentDialogs } from './enrolment-dialogs';
import { EnrolmentSettings } from './enrolment-settings';
import { existedAlready, idOfCreated, isSuccess } from './invitation';
import { mobileOf } from './requests';
import { Identity, byBirthDate, identityOf } from './same-person';

const inviting = { operation: AppConstants.operationCheck, inviteChecking: true };

export interface PersonForm {
  /**
   * Whose record the next save changes: somebody who was picked among the duplicates, or whom an
   * earlier try has stored. Without an id no answer has told whether it did.
   */
  readonly inviteUserDetails: WritableSignal<DuplicateUser | undefined>;
  readonly fields: PersonFields;
  /** What it holds before anything is typed. */
  readonly empty: PersonDraft;
  /**
   * Who was sent last, and still fills the form: their invitation has failed, or no answer has come.
   * They may be nobody whose record it changes.
   */
  sentLast?: Identity;
  /** For what a form has of somebody known beside their fields. */
  forgetKnown?(): void;
}

function identityIn({ firstName, lastName, dob }: PersonFields): Identity {
  return { firstName: firstName().value(), lastName: lastName().value(), dob: dob?.().value() };
}

/** All that the form holds is about this person. What is typed from here on may be the next one's. */
export function beginSending({ fields }: PersonForm): Identity {
  fields().reset();
  return identityIn(fields);
}

/** Keeps a form from storing somebody twice, and from turning them into the next person. */
@Service()
export class KnownPerson {
  private readonly users = inject(UserClient);
  private readonly failures = inject(Failures);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly settings = inject(EnrolmentSettings);

  /** At each Submit: forgets whom the form isn't about any more. False if it is to stay as it is. */
  async settle(form: PersonForm): Promise<boolean> {
    const known = form.inviteUserDetails();
    const userid = known && (known.userid || (await this.lookUp(known)));
    if (known && userid === undefined) return false;
    const stored = known && userid ? { ...known, userid } : undefined;
    const about = stored ? identityOf(stored) : form.sentLast;
    // Read only now: people type on while the app looks somebody up.
    const typed = identityIn(form.fields);
    const isMeant = !about || (await this.dialogs.isAbout(about, typed));
    if (isMeant === undefined) return false;
    form.inviteUserDetails.set(isMeant ? stored : undefined);
    form.sentLast &&= isMeant ? typed : undefined;
    if (!isMeant) {
      clearUntyped(form.fields, form.empty);
      form.forgetKnown?.();
    }
    return true;
  }

  async save(
    form: PersonForm,
    request: VirtualUserRequest,
    context?: HttpContext,
  ): Promise<VirtualUserReply | undefined> {
    const { inviteUserDetails } = form;
    const known = inviteUserDetails();
    const tenantid = this.settings.user()?.tenantId ?? '';
    const isVirtual =
      known?.user === AppConstants.virtualUser && isSameId(known.tenantid, tenantid);
    const ownId = isVirtual && known.userid;
    const id = request.virtualPatientId || ownId;
    const payload =
      ownId && !request.virtualPatientId
        ? { ...withoutUnseen(request, known), virtualPatientId: ownId }
        : request;
    const sent = beginSending(form);
    const reply = await this.failures.answerOf(this.users.createVirtualUser(payload, context));
    if (reply && !isSuccess(reply)) return reply;
    form.sentLast = sent;
    // Who was there before isn't this form's to change.
    if (reply && !id && existedAlready(reply)) return reply;
    const { firstname, lastname, dob, email: username, cell: mobile } = request;
    inviteUserDetails.set({
      ...known,
      ...{ firstname, lastname, dob, username, mobile, tenantid },
      countryIsoCode: payload.countryIsoCode,
      displayname: `${firstname} ${lastname}`,
      sent: request,
      userid: id || (reply && idOfCreated(reply)) || '',
      user: id ? known?.user : AppConstants.virtualUser,
    });
    return reply;
  }

  /**
   * Whether the account that has to go before its owner is invited is gone; nothing if nobody can
   * tell. Where the answer to a first try was lost, the second finds nobody to delete. So no refusal
   * is believed without a look.
   */
  async delete(user: DuplicateUser): Promise<boolean | undefined> {
    const reply = await this.failures.answerOf(this.users.deleteUser(user));
    return reply && (isSuccess(reply) || this.isGone(user));
  }

  private async isGone(user: DuplicateUser): Promise<boolean | undefined> {
    const { userid, username: email, firstname, lastname } = user;
    const reply = await this.failures.answerOf(
      this.users.checkPatientForCaregiver({ firstname, lastname, email, ...inviting }),
    );
    if (!reply) return undefined;
    const left = removeDeletedUsers(reply.data?.usersList);
    return !reply.userExist || !left.some((one) => isSameId(one.userid, userid));
  }

  /** Empty where nobody was stored; nothing where nobody can tell. */
  private lookUp(known: DuplicateUser): Promise<WireId | undefined> {
    const identity = identityOf(known);
    const { username: email = '', mobile = '' } = known;
    return this.failures.answerOf(
      identity.dob
        ? this.users
            .checkPatientForCaregiver({ ...byBirthDate(identity), ...inviting })
            .pipe(map(({ userExist, data }) => (userExist && data?.userid) || ''))
        : this.users
            .checkStaffExist({ ...identity, email, mobile })
            .pipe(map(({ uid = '' }) => uid)),
    );
  }
}

/**
 * The form doesn't show all that is stored of somebody who was picked, or who may have been there
 * before it. So what it has never known stays as it is.
 */
function withoutUnseen(request: VirtualUserRequest, known: DuplicateUser): VirtualUserRequest {
  const { username: email, mobile: cell, zip: zipcode, mrnForStaff: mrn } = known;
  const before: Partial<VirtualUserRequest> = known.sent ?? { email, cell, zipcode, mrn };
  const isSeen = (name: string) =>
    [request, before].some((one) => String(one[name as keyof VirtualUserRequest] || ''));
  const kept = keepsNumber(request, known) ? ['cell', 'countryCode', 'countryIsoCode'] : [];
  const seen = Object.entries(request).filter(([name]) => isSeen(name) && !kept.includes(name));
  return Object.fromEntries(seen) as unknown as VirtualUserRequest;
}

/** Where the server doesn't tell a number's country, the form shows the clinic's beside it. */
function keepsNumber(request: VirtualUserRequest, known: DuplicateUser): boolean {
  const { countryIsoCode } = emptyPerson;
  const isTold = findCountry(known.country_code, known.countryIsoCode, '');
  const isAsStored = request.cell === mobileOf({ mobile: known.mobile ?? '', countryIsoCode });
  return !isTold && isAsStored && request.countryIsoCode === countryIsoCode;
}
