import type { HttpContext } from '@angular/common/http';
import { Service, WritableSignal, inject } from '@angular/core';
import { map } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { isSameId } from '../../core/helpers/ids';
import { Failures } from '../../core/ui/failures';
import { UserClient } from '../clients/user-client';
import type {
  DuplicateUser,
  VirtualUserReply,
  VirtualUserRequest,
  WireId,
} from '../enrolment.records';
import { EnrolmentDialogs } from './enrolment-dialogs';
import { EnrolmentSettings } from './enrolment-settings';
import { idOfCreated, isSuccess } from './invitation';
import { Identity, byBirthDate, identityOf } from './same-person';

const inviting = { operation: AppConstants.operationCheck, inviteChecking: true };

export interface PersonForm {
  /**
   * Whose record the next save changes: somebody who was picked among the duplicates, or whom an
   * earlier try has stored. Without an id no answer has told whether it did.
   */
  readonly inviteUserDetails: WritableSignal<DuplicateUser | undefined>;
  /** Takes out of the form what the picked user's record has brought. */
  undoPick?: () => void;
}

/** Keeps a form from storing somebody twice, and from turning them into the next person. */
@Service()
export class KnownPerson {
  private readonly users = inject(UserClient);
  private readonly failures = inject(Failures);
  private readonly dialogs = inject(EnrolmentDialogs);
  private readonly settings = inject(EnrolmentSettings);

  /** At each Submit: forgets whom the form isn't about any more. False if it is to stay as it is. */
  async settle(form: PersonForm, typed: Identity): Promise<boolean> {
    const known = form.inviteUserDetails();
    if (!known) return true;
    const userid = known.userid || (await this.lookUp(known));
    const isMeant = userid && (await this.dialogs.isAbout(identityOf(known), typed));
    if (userid === undefined || isMeant === undefined) return false;
    form.inviteUserDetails.set(isMeant ? { ...known, userid } : undefined);
    if (!isMeant) {
      form.undoPick?.();
      form.undoPick = undefined;
    }
    return true;
  }

  async save(
    { inviteUserDetails }: PersonForm,
    request: VirtualUserRequest,
    context?: HttpContext,
  ): Promise<VirtualUserReply | undefined> {
    const known = inviteUserDetails();
    const tenantid = this.settings.user()?.tenantId ?? '';
    const isVirtual =
      known?.user === AppConstants.virtualUser && isSameId(known.tenantid, tenantid);
    const id = request.virtualPatientId || (isVirtual && known.userid);
    const sent = id ? { ...withoutUnseen(request), virtualPatientId: id } : request;
    const reply = await this.failures.answerOf(this.users.createVirtualUser(sent, context));
    if (reply && !isSuccess(reply)) return reply;
    const { firstname, lastname, dob, email: username, cell: mobile } = request;
    inviteUserDetails.set({
      ...known,
      ...{ firstname, lastname, dob, username, mobile, tenantid },
      displayname: `${firstname} ${lastname}`,
      isSaved: true,
      userid: id || (reply && idOfCreated(reply)) || '',
      user: id ? known?.user : AppConstants.virtualUser,
    });
    return reply;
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

/** The form can't show these of a colleague who is known, so what is blank stays as it is stored. */
function withoutUnseen(request: VirtualUserRequest): VirtualUserRequest {
  if (request.userType === 'patient') return request;
  const { tags, homeSiteId, companyNursingAgency } = request;
  return {
    ...request,
    tags: tags?.length ? tags : undefined,
    homeSiteId: homeSiteId || undefined,
    companyNursingAgency: companyNursingAgency || undefined,
  };
}
