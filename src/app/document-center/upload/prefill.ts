/*
 * Works out whose details fill a document's fields in advance, and who receives it. Data from a
 * partner launch comes first, then the associated patient, then the recipient alone, and with none
 * of them the details are empty. If a contact was chosen for the patient, the contact's id goes
 * into both the prefill and the recipient, while the patient's details move to the altPatient
 * fields. The results are built by spreading into new objects, in which later entries override
 * earlier ones, so their order matters.
 */
import { isPresent } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { PartnerContext } from '../../core/state/partner-context';
import type { ChosenPerson, PrepopulationInformation, RequestChoices } from '../records';
import { userIdOf } from '../select-document/person-rules';

export interface Prefill {
  prepopulationInformation: PrepopulationInformation;
  /** A copy of the chosen recipient, in which a chosen contact has taken the patient's place. */
  recipient?: ChosenPerson;
  /** The recipient acts for a patient. */
  isRecipientCaregiver: boolean;
}

/** Changes none of the records that it is given, so that a second try starts like the first. */
export function setPatientPrePopulatedData(
  { patient, recipient }: Pick<RequestChoices, 'patient' | 'recipient'>,
  hasAlternateContacts: boolean,
  partner?: PartnerContext,
): Prefill {
  // One of the two identifiers is enough. The chosen patient is then ignored, and the recipient is
  // passed on as it is.
  if (partner?.patientMrn || partner?.patientGuid) {
    const { patientMrn = '', patientGuid = '', patient: known = {} } = partner;
    const prepopulationInformation = { patientMrn, patientGuid, patient: known };
    return { prepopulationInformation, recipient, isRecipientCaregiver: false };
  }
  if (patient) return ofPatient(patient, recipient, hasAlternateContacts);
  if (recipient) return ofRecipient(recipient);
  return { prepopulationInformation: about({}), isRecipientCaregiver: false };
}

function about(patient: ChosenPerson, mrn?: string | null): PrepopulationInformation {
  return { patientMrn: mrn ?? '', patientGuid: '', patient };
}

function ofPatient(
  chosen: ChosenPerson,
  recipient: ChosenPerson | undefined,
  hasAlternateContacts: boolean,
): Prefill {
  const created = chosen.createdPatientDetails;
  // An empty number also gives way to the one on the record.
  const mrn = created?.mrn || chosen.IdentityValue;
  // The search for recipients tells more of a patient than the list of patients.
  const found = [recipient, recipient?.careGiver].find(
    (one) => one && Number(userIdOf(one)) === Number(userIdOf(chosen)),
  );
  // The name, birth date and id replace those of the chosen record, but email, mobile and gender
  // are only filled in where it has none.
  const patient: ChosenPerson = {
    ...chosen,
    dateOfBirth: formatCalendarDay(created?.dob || chosen.dob),
    firstName: chosen.firstname ?? '',
    lastName: chosen.lastname ?? '',
    email: chosen.email || found?.userName || '',
    mobile: chosen.mobile || found?.mobile,
    gender: chosen.gender || found?.gender,
    id: Number(userIdOf(chosen) ?? 0),
    ...(created && { isVirtual: false }),
  };
  const alternate = recipient?.alternate;
  if (!recipient || !alternate || !hasAlternateContacts) {
    return {
      prepopulationInformation: about(patient, mrn),
      recipient,
      isRecipientCaregiver: false,
    };
  }
  // Used for both the prefill and the recipient, so that the two can't name different people. For
  // contact 151 of patient 61, id becomes 151 and altPatientid 61.
  const inPlace = {
    id: alternate.id,
    cmisId: alternate.cmisid,
    altPatientid: recipient.userId,
    isAlternate: true,
  };
  // Missing values are filtered out because these entries are spread over the patient: a contact
  // without a country code would otherwise erase the patient's. Empty strings stay.
  const ofContact = Object.entries({
    ...inPlace,
    altPatientDob: patient.dateOfBirth,
    altPatientEmail: recipient.email ?? '',
    altPatientFirstName: recipient.firstName ?? '',
    altPatientLastName: recipient.lastName ?? '',
    altPatientMobile: recipient.mobile ?? '',
    altPatientName: recipient.displayName ?? '',
    countryCode: alternate.countryCode,
    displayName: recipient.displayName,
    userId: alternate.id,
    isVirtual: false,
    patientIdentity: recipient.patientIdentity,
    userEMverification: recipient.userEMverification,
    relation: alternate.relation,
    role: alternate.roleId,
    userName: alternate.username,
  }).filter(([, value]) => value !== undefined && value !== null);
  return {
    prepopulationInformation: about({ ...patient, ...Object.fromEntries(ofContact) }, mrn),
    recipient: { ...recipient, ...inPlace },
    isRecipientCaregiver: true,
  };
}

/**
 * Both contact fields are taken out here, so neither the prefill nor the returned recipient
 * contains them.
 */
function ofRecipient({ alternate, alternateContacts, ...chosen }: ChosenPerson): Prefill {
  const { careGiver } = chosen;
  // A caregiver's details replace the recipient's, with an empty string for each missing one, so
  // that the two people are never mixed. The id remains the recipient's.
  const own: ChosenPerson = {
    ...chosen,
    dateOfBirth: formatCalendarDay(chosen.dateOfBirth),
    email: chosen.userName ?? '',
    id: Number(userIdOf(chosen) ?? 0),
    ...(isPresent(careGiver) && {
      firstName: careGiver.firstName ?? '',
      lastName: careGiver.lastName ?? '',
      dateOfBirth: formatCalendarDay(careGiver.dateOfBirth ?? careGiver.dob),
      displayName: careGiver.displayName ?? '',
      mobile: careGiver.mobile ?? '',
      email: careGiver.userName ?? '',
      gender: careGiver.gender ?? '',
    }),
  };
  // Listed contacts are enough, even if none of them was chosen. An empty list has length 0 and
  // counts as none.
  const hasContacts = !!(alternate ?? alternateContacts?.length);
  // The altPatient fields are read from own, which still describes the patient, before the
  // contact's ids go on top. For patient 61 with contact 151 this gives altPatientid 61 and id
  // 151. If no contact was chosen, the id stays as it was.
  const recipient: ChosenPerson = {
    ...own,
    ...(hasContacts && {
      altPatientFirstName: own.firstName ?? '',
      altPatientLastName: own.lastName ?? '',
      altPatientDob: own.dateOfBirth,
      altPatientName: own.displayName ?? '',
      altPatientMobile: own.mobile ?? '',
      altPatientEmail: own.email,
      altPatientid: own.id,
      isAlternate: true,
      isVirtual: false,
    }),
    ...(alternate && {
      cmisId: alternate.cmisid && Number(alternate.cmisid),
      userName: alternate.username,
      id: Number(alternate.id),
      userId: alternate.id,
    }),
  };
  return {
    prepopulationInformation: about(recipient, chosen.patientIdentity?.IdentityValue),
    recipient,
    isRecipientCaregiver: hasContacts || isPresent(careGiver),
  };
}
