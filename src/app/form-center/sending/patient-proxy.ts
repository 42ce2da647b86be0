import { Service, inject } from '@angular/core';
import { escapeHtml } from '../../core/helpers/escape-html';
import { UserService } from '../../core/people/user-service';
import { CommonService } from '../../core/ui/common-service';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { PatientsPeople } from '../../document-center';
import type { FormRecipient } from './form-view-data';

/** Finds who fills in the forms of a patient who can't get any, such as a child. */
@Service()
export class PatientProxy {
  private readonly common = inject(CommonService);
  private readonly failures = inject(Failures);
  private readonly people = inject(PatientsPeople);
  private readonly questions = inject(Questions);
  private readonly users = inject(UserService);

  /** The ids of that person and the patient as a form's `alternateSelectedId`; nothing without one. */
  async choose(patient: FormRecipient): Promise<string | undefined> {
    const found = await this.failures.answerOf(this.people.fetch(patient));
    if (!found) return undefined;
    const people = found.filter(
      (one) => String(one.userId) !== String(patient.userid) && this.users.canGetForm(one),
    );
    if (!people.length) return this.refuse(patient);
    const [only, ...others] = people.map(({ userId, displayName }) => ({
      text: displayName,
      answer: `${userId}--${patient.userid}`,
    }));
    if (!others.length) return only.answer;
    return this.questions.ask({
      message: 'MESSAGES.WHO_GETS_FORM',
      params: { patient: patient.displayname },
      choices: [only, ...others],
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
