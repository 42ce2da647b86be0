/*
 * Tells whether a form was submitted, gives its answers back ready for display, and serves the
 * files uploaded with it. The first two routes look up the form and pass it through requireForm
 * together with the asking user; the upload route is open and goes by the file's name alone. For
 * the full result, headerOf names the people around the form, and resultOf turns each stored
 * answer into display text by the type of its field. The values are markup, so labels and typed
 * answers are escaped on the way.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { escapeMarkup } from '../../server/choice-page';
import { fileAnswer } from '../../server/file-answer';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { facingValues, requireDefinition, type FormField } from './definitions';
import { requireForm, type FormEntry } from './entries';
import { assetUrl } from './form-page';

export const submissionRoutes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.checkFormSubmited,
    answer: ({ body, user }, { world }) => {
      const form = requireForm(world, fieldsOf(body)['sentId'], user);
      return { form_submission_id: form.submittedAt ? form.submissionId : '' };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.structuredFormData,
    answer: ({ query, user }, { world }) => {
      // Both ids have to belong to the same entry. A missing or unreadable id becomes NaN, which
      // equals nothing, so no form is found.
      const submitted = world.forms.find(
        ({ formId, submissionId }) =>
          formId === Number(query['formId']) && submissionId === Number(query['submissionId']),
      );
      const form = requireForm(world, submitted?.id, user);
      // The definition decides what is listed, not the answers: a field left open still gets its
      // row, and an unticked checkbox reads "No".
      const { fields } = requireDefinition(world, form.formId);
      return {
        entries: headerOf(world, form),
        patientAssociation: String(form.patientId !== undefined),
        structuredFormResult: fields.map((field) => ({
          element_type: field.type,
          label: escapeMarkup(field.label),
          ...resultOf(world, field, form.answers[field.id] ?? ''),
        })),
      };
    },
  },
  {
    // The name can't be guessed, and only those who read the submission learn it.
    method: 'GET',
    server: 'forms',
    endpoint: 'uploads/{name}',
    open: true,
    answer: ({ params }, { world }) => {
      const file = world.files.get(params['name']);
      // The store is searched by name only, so a file must also be the answer to a file field of
      // some form before this open route hands it out.
      const isOfForm = world.forms.some(({ formId, answers }) =>
        requireDefinition(world, formId).fields.some(
          ({ id, type }) => type === 'file' && answers[id] === file?.name,
        ),
      );
      if (!file || !isOfForm) throw new Refusal(404, 'We have no such file.');
      return fileAnswer(file, 'attachment');
    },
  },
];

function headerOf(world: World, form: FormEntry) {
  const { facing } = requireDefinition(world, form.formId);
  const sender = world.person(form.senderId);
  const patient = form.patientId === undefined ? undefined : world.person(form.patientId);
  // Without a patient, these fields name the sender.
  const subject = displayName(patient ?? sender);
  // In a practitioner's form patientName carries the recipient, and the patient, or else the
  // sender, moves to caregiver_displayname. With any other facing, patientName is that subject and
  // the caregiver stays empty.
  const isForPractitioner = facing === 'practitioner';
  return {
    createdUser: displayName(sender),
    createdUserLastname: sender.lastName,
    facing_new: facingValues[facing],
    patientName: isForPractitioner ? displayName(world.person(form.recipientId)) : subject,
    assosiatePatient: subject,
    caregiver_displayname: isForPractitioner ? subject : '',
    pat_dob: patient?.dateOfBirth ?? '',
    mrn: patient?.mrn ?? '',
    admissionName: world.admissions.find(({ id }) => id === form.admissionId)?.name ?? '',
  };
}

function resultOf(world: World, { type, label, content = '' }: FormField, value: string) {
  switch (type) {
    case 'section':
      return { value: escapeMarkup(content) };
    case 'media':
      return { value: `<img src="${assetUrl(world, content)}" alt="${escapeMarkup(label)}">` };
    case 'signature':
      // The stored value is the source of the signature's image. Without one, both properties stay
      // empty and nothing claims "Signed".
      return { value: value && 'Signed', singpad_img_src: value };
    case 'checkbox':
      return { value: value === '1' ? 'Yes' : 'No' };
    case 'price':
      return { value: value && `$${escapeMarkup(value)}` };
    case 'date':
      // Turns year-month-day into month/day/year: 2024-03-09 becomes 03/09/2024. Anything of
      // another shape passes unchanged.
      return { value: escapeMarkup(value.replace(/^(\d+)-(\d+)-(\d+)$/, '$2/$3/$1')) };
    case 'file': {
      // The answer holds the name in the store, while people read the file's own name. An answer
      // without a stored file gives an empty value instead of a dead link.
      const file = world.files.get(value);
      const url = world.links.to('forms', `uploads/${value}`);
      return {
        value: file ? `<a href="${url}" target="_blank">${escapeMarkup(file.fileName)}</a>` : '',
      };
    }
    default:
      return { value: escapeMarkup(value) };
  }
}
