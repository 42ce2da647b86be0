/*
 * Flattens a form, with its definition, people, site and admission, into the single row that the
 * client's worklists read. The row depends on who is looking: it first settles which recipient to
 * show, then which person the row names and for which patient that person acts. The two helpers
 * add the fields of the named person and those that only drafts have. Several keys repeat one
 * value under different names, so a change to a value has to reach all of its keys.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { FormWorklistRow } from '../../../src/app/form-center';
import { emailOf } from '../../world/mailbox';
import { nameFor } from '../../world/names';
import { phoneOf, type Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { facingValues, requireDefinition } from '../forms/definitions';
import { fillersOf, type FormEntry } from '../forms/entries';

/** What `admin_archived` says of a cancelled form. */
const cancelled = 2;

/** A form as the user's worklists show it; `formStatus` is the word of the list it is in. */
export function worklistRow(
  world: World,
  form: FormEntry,
  user: Person,
  formStatus: string,
): FormWorklistRow {
  const definition = requireDefinition(world, form.formId);
  const { facing, name } = definition;
  const sender = world.person(form.senderId);
  // Where several people can fill in the form, each of them sees themselves as its recipient;
  // everybody else sees the person to whom it was addressed.
  const recipient = fillersOf(world, form).includes(user) ? user : world.person(form.recipientId);
  const patient = form.patientId === undefined ? undefined : world.person(form.patientId);
  const isDraft = form.state === 'draft';
  // Rows name one person and, beside them, the patient for whom that person acts.
  const namesPatient = facing === 'staff' || (isDraft && facing === 'practitioner');
  // A staff form about patient 62 names 62, with nobody acted for. A patient form sent to relative
  // 71 about 62 names 71 and has 62 as `actedFor`. A staff form without a patient names its
  // sender.
  const named = namesPatient ? (patient ?? sender) : recipient;
  const actedFor = patient === named ? undefined : patient;

  // `status` follows the submission time, not the form's state. `unreadCount` is 1 only for a
  // recipient who hasn't read a form that has left the draft state. Without a patient,
  // `patient_id` falls back to the sender, while `patient_associated_id` is 0.
  return {
    id: String(form.id),
    sent_id: String(form.id),
    form_id: String(form.formId),
    form_name: name,
    formname: name,
    tenant_id: world.tenant.id,
    tenantName: world.tenant.name,
    form_submission_id: String(form.submissionId ?? AppConstants.emptySubmissionId),
    formStatus,
    status: form.submittedAt ? '1' : '0',
    admin_archived: form.cancellation ? cancelled : 0,
    allow_edit: definition.allowsEdit ? AppConstants.allowEditValue : '0',
    applessMode: Number(form.isAppless),
    staffFacing: facingValues[facing],
    facing_new: facingValues[facing],
    unreadCount: Number(user === recipient && !form.isRead && !isDraft),
    message: form.message,
    completedFormRecipients: form.copyRecipientIds
      .map((id) => nameFor(world, world.person(id), user))
      .join(', '),
    siteId: String(form.siteId),
    siteName: world.sites.find(({ id }) => id === form.siteId)?.name,
    admissionId: form.admissionId,
    admissionName: world.admissions.find(({ id }) => id === form.admissionId)?.name,

    senton: form.sentAt,
    created_date: form.sentAt,
    created_on: form.sentAt,
    updatedtimestamp: form.updatedAt,

    fromId: String(sender.id),
    sender: displayName(sender),
    createdUser: displayName(sender),
    createdUserEmail: emailOf(sender),
    from_role_name: sender.roleName,

    recipient_id: String(recipient.id),
    recipient_role_name: recipient.roleName,
    patient_id: String((patient ?? sender).id),
    practitionerid: facing === 'practitioner' ? recipient.id : 0,
    patient_associated_id: patient?.id ?? 0,
    ...namedFields(named),
    ...(actedFor && {
      caregiver_userid: String(actedFor.id),
      caregiver_displayname: nameFor(world, actedFor, user),
      caregiver_dob: actedFor.dateOfBirth,
      cgiverIdentityValue: actedFor.mrn,
    }),
    ...(isDraft && {
      ...draftFields(world, form, user, actedFor),
      ...(facing !== 'staff' && { tag_meta: JSON.stringify({ facing }) }),
    }),
  };
}

/**
 * The keys speak of a patient, but they hold whomever the row names, which can also be a relative,
 * a practitioner or the sender.
 */
function namedFields(person: Person) {
  return {
    fgrp: String(person.group),
    patienUser_role_name: person.roleName,
    patientName: displayName(person),
    fname: person.firstName,
    lname: person.lastName,
    patientDob: person.dateOfBirth,
    patientIdentityValue: person.mrn,
    username: emailOf(person),
    ...phoneOf(person),
  };
}

/**
 * `modified_firstname` and `modified_lastname` come from whoever last updated the draft, who need
 * not be its sender. `caregiver` is true exactly when the row names one person on behalf of
 * another.
 */
function draftFields(world: World, form: FormEntry, reader: Person, actedFor?: Person) {
  const author = world.person(form.updatedBy);
  return {
    formid: String(form.formId),
    from_id: String(form.senderId),
    recepient_id: String(form.recipientId),
    caregiver: !!actedFor,
    original_patient_displayname: actedFor && nameFor(world, actedFor, reader),
    modified_firstname: author.firstName,
    modified_lastname: author.lastName,
  };
}
