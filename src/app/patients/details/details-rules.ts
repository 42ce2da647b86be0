/*
 * Decides from a patient's or contact's row and the `Viewer` which buttons the details page
 * offers, which message goes with them, and where a pressed button leads. `detailsButtons` and
 * `getDisplayMessage` both sort out contacts first and then read the facts that `factsOf` derives,
 * but they judge caregivers differently, so a change to a condition in one has to be weighed in
 * the other. `inviteTarget` takes the `kind` of a patient's button. The functions keep no state.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { isTrueValue } from '../../core/helpers/blank';
import type { AlternateContact } from '../contacts/alternate-contact.records';
import type {
  PatientPageSettings,
  PatientRecord,
  WireNumber,
} from '../search/patient-search.records';

/** A contact's row, with its names also under those of a patient's. */
export type ContactDetails = AlternateContact &
  Pick<PatientRecord, 'firstname' | 'lastname' | 'country_code'>;

/** The navigation state of the details page. */
export interface PatientDetailsState {
  patient: PatientRecord | ContactDetails;
  displayData: PatientPageSettings;
}

/**
 * Goes by the keys present, not their values: a contact has `patientId` and `userId`, a patient
 * `userid` with a lower-case i. A row with both `patientId` and `userid` counts as a patient.
 */
export function isContact(person: PatientRecord | ContactDetails): person is ContactDetails {
  return 'patientId' in person && !('userid' in person);
}

/** Who looks at a patient, and from where. */
export interface Viewer {
  userPage: string;
  tenantId?: WireNumber;
  /** The setting `defaultPatientsWorkflow`. */
  workflow?: string;
}

export interface DetailsButton {
  id: string;
  label: string;
  /** What `inviteUser` is called with. */
  kind: string;
}

const { patientValue, userCaregiver, virtualPatient, editAlternate } = AppConstants;

const buttons = {
  invitePatient: { id: 'invite-patient', label: 'BUTTONS.INVITE_PATIENT', kind: patientValue },
  inviteCaregiver: {
    id: 'invite-caregiver',
    label: 'BUTTONS.INVITE_CAREGIVER',
    kind: userCaregiver,
  },
  inviteContact: {
    id: 'invite-alternate',
    label: 'BUTTONS.INVITE_ALTERNATE_CONTACT',
    kind: userCaregiver,
  },
  editPatient: { id: 'edit', label: 'Edit Patient', kind: virtualPatient },
  editContact: { id: 'edit-alternate', label: 'BUTTONS.EDIT', kind: editAlternate },
} satisfies Record<string, DetailsButton>;

/**
 * Tenant ids are compared as text, since one side may have '5' and the other 5. A viewer without a
 * tenant id becomes 'undefined', so the patient counts as another branch's.
 */
function factsOf(patient: PatientRecord, viewer: Viewer) {
  return {
    addUser: viewer.userPage === RoutePaths.add,
    isOwn: String(patient.tenantid) === String(viewer.tenantId),
    isEnrolled: patient.user === AppConstants.realUser,
    isVirtual: patient.user === AppConstants.virtualUser,
    isCaregiver: isTrueValue(patient.isCaregiver),
    hasCaregivers: !!patient.caregiver?.length,
  };
}

/** The buttons before Cancel. */
export function detailsButtons(
  person: PatientRecord | ContactDetails,
  viewer: Viewer,
): DetailsButton[] {
  if (isContact(person)) return [buttons.editContact];

  const { addUser, isOwn, isEnrolled, isVirtual, isCaregiver, hasCaregivers } = factsOf(
    person,
    viewer,
  );
  const keepsContacts = viewer.workflow === AppConstants.workflowAlternateContact;
  // A listed caregiver of whatever status rules this out: one with status 2 suffices.
  const isOwnVirtualAlone = isVirtual && isOwn && !hasCaregivers;
  if (addUser) {
    const isRelated = isCaregiver || String(person.relation_type_id) === AppConstants.relation_type;
    // In the contacts workflow the own tenant is enough, enrolled or not; otherwise the patient
    // has to be virtual, without caregivers and not related.
    const isEditable = keepsContacts ? isOwn : isOwnVirtualAlone && !isRelated;
    return isEditable ? [buttons.editPatient] : [];
  }
  // The conditions are independent, so several buttons can appear, in this order: an own virtual
  // patient without caregivers gets `invite-patient` and, in the caregiver workflow,
  // `invite-caregiver` too, unless they are a caregiver. Refused entries are `false` and get
  // filtered out.
  return [
    (isOwnVirtualAlone || (isEnrolled && !isOwn && !isCaregiver)) && buttons.invitePatient,
    viewer.workflow === userCaregiver &&
      isOwn &&
      !hasCaregivers &&
      !isCaregiver &&
      buttons.inviteCaregiver,
    keepsContacts && isOwn && !isTrueValue(person.isRelative) && buttons.inviteContact,
  ].filter((button) => button !== false);
}

/** The key of the text that says why something can't be done for this person, if there is one. */
export function getDisplayMessage(person: PatientRecord | ContactDetails, viewer: Viewer): string {
  if (isContact(person)) return '';

  const { addUser, isOwn, isEnrolled, isVirtual, isCaregiver, hasCaregivers } = factsOf(
    person,
    viewer,
  );
  if (!addUser) {
    if (isVirtual && !isOwn) return 'MESSAGES.INVITE_OTHER_BRANCH_PATIENT';
    return hasCaregivers ? 'MESSAGES.INVITE_PATIENT_CAREGIVER' : '';
  }
  // Comes before the caregivers, so a virtual patient of another tenant gets the branch message
  // even with an active caregiver.
  if (isVirtual && !isOwn) return 'MESSAGES.EDIT_OTHER_BRANCH_VIRTUAL_PATIENT';
  // Only active caregivers count for editing, unlike in the invite branch above; `Number` lets '1'
  // match like 1.
  const hasActiveCaregiver = person.caregiver?.some(
    ({ caregiver_status: status }) => Number(status) === AppConstants.caregiverStatus,
  );
  if (hasActiveCaregiver) return 'MESSAGES.EDIT_PATIENT_ASSOCIATED_WITH_CAREGIVER';
  if (isCaregiver) return 'MESSAGES.EDIT_CAREGIVER';
  return isEnrolled && !isOwn ? 'MESSAGES.EDIT_OTHER_BRANCH_PATIENT' : '';
}

/** Where a patient's button leads: to a form with the record of this `type`, or to their contacts. */
export function inviteTarget(
  patient: PatientRecord,
  kind: string,
): { path: string; type: string } | 'contacts' {
  if (kind === virtualPatient) {
    return { path: RoutePaths.addUser, type: AppConstants.inviteTab.patient };
  }
  const hasActiveContact = patient.alternateContacts?.some(
    ({ status }) => String(status) === AppConstants.alternateStatus,
  );
  // A patient's own invitation goes to the form even with an active contact; for other kinds one
  // active contact is enough to show the list first.
  return kind !== patientValue && hasActiveContact
    ? 'contacts'
    : { path: RoutePaths.inviteUser, type: kind };
}
