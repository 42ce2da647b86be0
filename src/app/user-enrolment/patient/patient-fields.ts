import type { FieldRules } from '../../core/helpers/merge-record';
import type { FieldNames } from '../../core/ui/concurrent-changes';
import type { PersonDraft } from '../fields/person-draft';
import { mobileOf } from '../flows/requests';
import type { ContactDraft, PatientDraft } from './patient-drafts';

/**
 * The server keeps a number without the 1 that was typed before it. When the answer to a save was
 * lost, the user's own number would pass for somebody else's change.
 */
function comparable<Draft extends PersonDraft>(draft: Draft, field: keyof Draft): unknown {
  return field === 'mobile' ? mobileOf(draft) : draft[field];
}

/** How two people's changes to one patient are told apart, and what the user reads of them. */
export const patientFields: FieldRules<PatientDraft> & FieldNames<PatientDraft> = {
  together: [['mobile', 'countryIsoCode']],
  toCompare: (draft, field) =>
    // Their names come later, or never.
    field === 'tags' ? draft.tags.map(({ tagId }) => tagId).sort() : comparable(draft, field),
  labels: {
    firstName: 'LABELS.PATIENT_FIRST_NAME',
    lastName: 'LABELS.PATIENT_LAST_NAME',
    dob: 'LABELS.PATIENT_DOB',
    mobile: 'LABELS.PATIENT_MOBILE',
    email: 'LABELS.PATIENT_EMAIL',
    zipCode: 'LABELS.PATIENT_ZIP_CODE',
    mrnForPatient: 'GENERAL.MRN',
    siteIds: 'LABELS.SITE',
    tags: 'LABELS.USER_TAGS',
    enableSmsNotifications: 'LABELS.ENABLE_SMS_NOTIFICATION',
    enableEmailNotifications: 'LABELS.ENABLE_EMAIIL_NOTIFICATION',
  },
};

/** The same for a patient's alternate contact. */
export const contactFieldNames: FieldRules<ContactDraft> & FieldNames<ContactDraft> = {
  together: [['mobile', 'countryIsoCode']],
  toCompare: comparable,
  labels: {
    firstName: 'LABELS.ALTERNATE_CONTACT_FIRST_NAME',
    lastName: 'LABELS.ALTERNATE_CONTACT_LAST_NAME',
    mobile: 'LABELS.ALTERNATE_CONTACT_MOBILE_NUMBER',
    email: 'LABELS.ALTERNATE_CONTACT_EMAIL',
    relation: 'LABELS.RELATION',
    contactAlternateContactId: 'LABELS.ALTERNATE_CONTACT_ID',
    enableSmsNotifications: 'LABELS.ENABLE_SMS_NOTIFICATION',
    enableEmailNotifications: 'LABELS.ENABLE_EMAIIL_NOTIFICATION',
  },
};
