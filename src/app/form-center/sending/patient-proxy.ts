import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { escapeHtml } from '../../core/helpers/escape-html';
import { UserService } from '../../core/people/user-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { PatientsPeople } from '../../document-center';
import type { ChosenForm, FormRecipient } from './form-view-data';

type Proxy = Pick<ChosenForm, 'alternateSelectedId'>;

/** Finds who fills in the forms of a patient who can't get any, such as a child. */
@Service()
export class PatientProxy {
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly people = inject(PatientsPeople);
  private readonly questions = inject(Questions);
  private readonly users = inject(UserService);

  /** What the form has to name for it; nothing when it can't be sent. */
  async choose(patient: FormRecipient): Promise<Proxy | undefined> {
    // What is missing then is an address or the patient's consent, and the sender is to know that.
    if (this.users.sendsLinks) return this.refuse(patient);
    const people = await this.failures.answerOf(this.people.fetch(patient));
    if (!people) return undefined;
    // What goes to a patient is the caregivers' too, and the servers name only one of them here.
    if (people.some(({ roleName }) => roleName === AppConstants.userCaregiver)) return {};
    const contacts = people.filter(
      (one) => String(one.userId) !== String(patient.userid) && this.users.canGetForm(one),
    );
    if (!contacts.length) return this.refuse(patient);
    return this.questions.ask({
      message: 'MESSAGES.WHO_GETS_FORM',
      params: { patient: patient.displayname },
      choices: contacts.map(({ userId, displayName }) => ({
        text: displayName,
        answer: { alternateSelectedId: `${userId}--${patient.userid}` },
      })),
      refusal: 'BUTTONS.CANCEL',
    });
  }

  private refuse(patient: FormRecipient): undefined {
    const params = { patient: escapeHtml(patient.displayname ?? '') };
    const reason = this.users.sendsLinks
      ? 'ERROR_MESSAGES.PATIENT_OUT_OF_REACH'
      : 'ERROR_MESSAGES.PATIENT_NEEDS_ACCOUNT';
    this.common.showMessage(reason, { params });
  }
}
