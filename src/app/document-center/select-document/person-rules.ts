import { UserRoleId } from '../../core/constants/enumerations';
import { isBlank, isTrueValue } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import type { ChosenPerson, RequestChoices } from '../records';
import type { PeopleFlags } from './source-rules';

type People = Pick<RequestChoices, 'recipient' | 'patient' | 'associate' | 'patientAdmissionId'>;

export function userIdOf(person: ChosenPerson | undefined): Id | undefined {
  return person?.userId ?? person?.userid ?? person?.id;
}

export function caregiverIdOf({ careGiver }: ChosenPerson): Id | undefined {
  return careGiver?.id || careGiver?.userId || undefined;
}

/** A contact who was chosen in the patient's place has a password or not. Some lists don't tell. */
export function hasNoAccount(person: ChosenPerson | undefined): boolean | undefined {
  return person?.alternate ? !isTrueValue(person.alternate.password) : person?.isVirtual;
}

export function isRolePatient(person: ChosenPerson | undefined): boolean {
  return Number(person?.role) === UserRoleId.PATIENT;
}

/** Whether a recipient is this patient, or acts for them. Staff may sign for anybody. */
export function isOfPatient(recipient: ChosenPerson, patient: ChosenPerson): boolean {
  const ids = [userIdOf(recipient), caregiverIdOf(recipient)].map(Number);
  return !isRolePatient(recipient) || ids.includes(Number(userIdOf(patient)));
}

/** Whose admission the document belongs to: the associated patient, or a recipient who is one. */
export function admittedPatient(type: PeopleFlags, people: People): ChosenPerson | undefined {
  if (type.allowAssociatePatient) return people.patient;
  return isRolePatient(people.recipient) ? people.recipient : undefined;
}

/** Whose chart the finished document goes to. Nothing when no patient is involved. */
export function chartOwner({
  recipient,
  patient,
}: People): { userid?: Id; tenantId?: Id } | undefined {
  if (patient) return { userid: userIdOf(patient) };
  if (!recipient || !isRolePatient(recipient)) return undefined;
  const caregiverId = caregiverIdOf(recipient);
  return caregiverId
    ? { userid: caregiverId, tenantId: recipient.careGiver?.tenantId }
    : { userid: recipient.id, tenantId: recipient.alternate?.tenantId };
}

/** The key of the message about what is missing. Of several things the last one is named. */
export function validationForRecipients(
  type: PeopleFlags,
  people: People,
  documentName: string,
  isMultiAdmissions: boolean,
): string | undefined {
  const needsAdmission = isMultiAdmissions && !!admittedPatient(type, people);
  const checks: [fails: boolean, key: string][] = [
    [type.allowRecipientRoles && !people.recipient, 'VALIDATION_MESSAGES.MANDATORY_RECIPIENTS'],
    [type.allowAssociatePatient && !people.patient, 'VALIDATION_MESSAGES.MANDATORY_PATIENTS'],
    [needsAdmission && !people.patientAdmissionId, 'VALIDATION_MESSAGES.MANDATORY_ADMISSION'],
    [type.allowAssociateRoles && !people.associate, 'VALIDATION_MESSAGES.MANDATORY_DELEGATED_USER'],
    [isBlank(documentName), 'VALIDATION_MESSAGES.MANDATORY_DOCUMENT'],
  ];
  return checks.filter(([fails]) => fails).at(-1)?.[1];
}

/** A link may not reach a person without an account of whom nothing is verified. */
export function isUnverified({ isVirtual, userEMverification: verified }: ChosenPerson): boolean {
  return (
    !!isVirtual && ![verified?.mobileVerified, verified?.emailVerified].map(Number).includes(1)
  );
}
