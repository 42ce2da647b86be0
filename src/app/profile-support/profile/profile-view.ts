/*
 * Turns the user's record and its configuration into the flags and rows that the profile page
 * shows. One function works out once what is visible or locked, and the form rules read the same
 * result. The others turn a linked person into label and value pairs, leaving out some rows that
 * have no value.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isBlank, isPresent } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { Fact } from '../../shared-ui/fact-list/fact-list-component';
import type { AssociatedPatient, OwnContact, ProfileUser } from './profile-user';

/**
 * Derived from the function, so a new flag is part of the type without a second declaration.
 */
export type ProfileView = ReturnType<typeof profileView>;

/** What of the profile page this user gets to see. */
export function profileView(user: ProfileUser) {
  // Only the exact configTrue value counts as on; a missing key is off.
  const isOn = (key: ConfigKeys) => user.config[key] === AppConstants.configTrue;
  // Converted first because the comparison is strict and the group may be held as text.
  const isPatient = Number(user.group) === AppConstants.patientGroupId;
  const isWorkFlowAlternate =
    user.config[ConfigKeys.defaultPatientsWorkflow] === AppConstants.workflowAlternateContact;
  const joinsNames = user.config[ConfigKeys.patientNameDisplay] === AppConstants.patientnameDisplay;
  // displayNameFieldStatus is false only for a patient whose names are joined. Site selection
  // needs at least two sites, and a missing list counts as none. alternateContacts falls back to
  // an empty list, while associatedUsers can still be null or undefined.
  return {
    isPatient,
    isWorkFlowAlternate,
    displayNameFieldStatus: !(isPatient && joinsNames),
    showSiteSelection:
      isOn(ConfigKeys.enableMultiSite) && !isPatient && (user.mySites?.length ?? 0) > 1,
    showsBirthDate: isPatient && isBlank(user.caregiver_dob),
    showsZip: isPatient && isBlank(user.caregiver_userid),
    // A missing one can bar the save, so it has to take typing.
    isZipLocked: isPresent(user.zip),
    associatedUsers: isWorkFlowAlternate ? user.alternate_contact_patient : user.associated_user,
    alternateContacts: (isPatient && user.alternate_contacts) || [],
    showsAutoHide: isOn(ConfigKeys.webNotificationHideBehaviour),
    showsSms: isOn(
      isPatient ? ConfigKeys.patientMessageNotification : ConfigKeys.staffMsgSmsNotification,
    ),
    showsEmail: isOn(isPatient ? ConfigKeys.enableEmailPatient : ConfigKeys.enableEmailStaff),
    showsSignature: isOn(ConfigKeys.enableSaveSignatureToProfile),
  };
}

/**
 * Gives a list of one or none, so that callers can spread it and a missing value leaves no empty
 * row.
 */
const ifPresent = (label: string, value: Fact['value']): Fact[] =>
  isPresent(value) ? [{ label, value }] : [];

export function associatedPatientFacts(
  patient: AssociatedPatient,
  isWorkFlowAlternate: boolean,
): Fact[] {
  // The address is a parameter because the workflows keep it in different fields: email in the
  // alternate one, username in the other.
  const ways = (email: Fact['value']) => [
    ...ifPresent('LABELS.PATIENT_EMAIL', email),
    ...ifPresent('LABELS.CONTACT_NUMBER', patient.mobile),
  ];
  // Only the alternate workflow shows the relation, and only the other one shows a display name
  // and a birth date.
  return isWorkFlowAlternate
    ? [
        { label: 'LABELS.PAT_FIRST_NAME', value: patient.firstName },
        { label: 'LABELS.PAT_LAST_NAME', value: patient.lastName },
        ...ways(patient.email),
        { label: 'LABELS.RELATION_WITH_PATIENT', value: patient.relation },
      ]
    : [
        { label: 'LABELS.PATIENT_DISPLAY_NAME', value: patient.displayname },
        { label: 'LABELS.PAT_FIRST_NAME', value: patient.firstname },
        { label: 'LABELS.PAT_LAST_NAME', value: patient.lastname },
        { label: 'LABELS.PATIENT_DOB', value: formatCalendarDay(patient.dob) },
        ...ways(patient.username),
      ];
}

export function contactFacts(contact: OwnContact): Fact[] {
  // The names and the relation keep their rows even without a value; email and number drop out.
  return [
    { label: 'LABELS.FIRST_NAME', value: contact.firstName },
    { label: 'LABELS.LAST_NAME', value: contact.lastName },
    ...ifPresent('LABELS.EMAIL', contact.email),
    ...ifPresent('LABELS.CONTACT_NUMBER', contact.mobile),
    { label: 'LABELS.RELATION', value: contact.relation },
  ];
}
