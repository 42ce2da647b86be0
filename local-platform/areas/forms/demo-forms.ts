/*
 * Fills a world with sample forms: a set of definitions that between them cover the facings, field
 * types and options, and a few entries in different states. The definitions are module constants
 * that rely on the defaults of `addFormDefinition` for whatever they omit, and each world receives
 * its own clones. The people, patients and groups are referred to by fixed numbers, so those
 * numbers have to match the rest of the world's data.
 */
import { daysAgo } from '../../world/clock';
import type { World } from '../../world/world';
import { addFormDefinition, type FormDefinition, type FormField } from './definitions';
import { addForm } from './entries';

/**
 * Fixed ids, so that entries can refer to a form by name and don't depend on the order in which
 * definitions are added.
 */
export const demoForms = {
  visitNote: 501,
  retired: 502,
  weeklyCheck: 503,
  supplyCount: 504,
  safetyChecklist: 505,
  consent: 506,
  catheterSite: 507,
  mileage: 508,
  orderClarification: 509,
  availability: 510,
  planOfCare: 511,
  referralFeedback: 512,
  emergencyContacts: 513,
} as const;

/**
 * Ids follow the position, counted from 1: the second field is "element_2". Inserting a field in
 * the middle renumbers those after it, and the sample answers below, which go by these ids, would
 * then belong to other fields.
 */
function numbered(...fields: Omit<FormField, 'id'>[]): FormField[] {
  return fields.map((field, index) => ({ id: `element_${index + 1}`, ...field }));
}

/**
 * Shared by several forms, as are the two fields below; the cloning in `addDemoForms` keeps a
 * change in one form from reaching the others.
 */
const yesOrNo = ['Yes', 'No'];
/**
 * `as const` keeps the type as the literal "signature"; widened to string, it wouldn't fit
 * `FieldType`.
 */
const signature = { type: 'signature', label: 'Signature', isRequired: true } as const;
const notes = { type: 'textarea', label: 'Notes' } as const;

/**
 * What is left out takes its default: the weekly check names no facing and is therefore for
 * patients, and the referral feedback has no fields of its own and gets the single "Notes" text
 * field. A facing other than patient, or a form that can do without a patient, has to be spelled
 * out.
 */
const definitions: Partial<FormDefinition>[] = [
  {
    id: demoForms.visitNote,
    name: 'Home visit note',
    facing: 'staff',
    fields: numbered(
      { type: 'section', label: 'The visit', content: 'Write down what you found on arrival.' },
      { type: 'date', label: 'Date of the visit' },
      { type: 'time', label: 'Time of arrival' },
      { type: 'select', label: 'Kind of visit', options: ['Admission', 'Routine', 'Discharge'] },
      { type: 'text', label: 'Blood pressure', isRequired: true },
      { type: 'media', label: 'Pain scale', content: 'pain-scale.svg' },
      { type: 'radio', label: 'Pain today', options: ['None', 'Mild', 'Moderate', 'Severe'] },
      { type: 'checkbox', label: 'Dressing changed' },
      { type: 'checkbox', label: 'Identity checked', initial: '1' },
      { type: 'price', label: 'Co-payment collected' },
      notes,
      { type: 'file', label: 'Photo of the site' },
      { type: 'signature', label: 'Signature' },
    ),
  },
  { id: demoForms.retired, name: 'Symptom check of 2019', facing: 'staff', isActive: false },
  {
    id: demoForms.weeklyCheck,
    name: 'Weekly symptom check',
    userTagIds: [601, 602],
    fields: numbered(
      { type: 'radio', label: 'Have you had a fever?', options: yesOrNo, isRequired: true },
      { type: 'textarea', label: 'How do you feel?' },
      signature,
    ),
  },
  {
    id: demoForms.supplyCount,
    name: 'Supply count',
    userTagIds: [601],
    populatesPrevious: true,
    fields: numbered(
      { type: 'text', label: 'Saline syringes left', isRequired: true },
      { type: 'text', label: 'Dressing kits left' },
    ),
  },
  {
    id: demoForms.safetyChecklist,
    name: 'Home safety checklist',
    userTagIds: [602],
    fields: numbered(
      { type: 'checkbox', label: 'My medicine is in the fridge' },
      { type: 'checkbox', label: 'I have a sharps container' },
      notes,
    ),
  },
  {
    id: demoForms.consent,
    name: 'Consent to therapy',
    isStaffFill: true,
    sendsCopies: true,
    fields: numbered(
      { type: 'text', label: 'Therapy', isRequired: true },
      { type: 'checkbox', label: 'I agree to this therapy', isRequired: true },
      signature,
    ),
  },
  {
    id: demoForms.catheterSite,
    name: 'Catheter site assessment',
    facing: 'staff',
    allowsEdit: true,
    fields: numbered(
      { type: 'select', label: 'Skin', options: ['Intact', 'Red', 'Swollen'], isRequired: true },
      notes,
    ),
  },
  {
    id: demoForms.mileage,
    name: 'Mileage log',
    facing: 'staff',
    needsPatient: false,
    fields: numbered(
      { type: 'text', label: 'Miles driven', isRequired: true },
      { type: 'price', label: 'Tolls and parking' },
    ),
  },
  {
    id: demoForms.orderClarification,
    name: 'Order clarification',
    facing: 'practitioner',
    isStaffFill: true,
    fields: numbered(
      { type: 'textarea', label: 'Question', isRequired: true },
      { type: 'textarea', label: 'Answer', isRequired: true },
    ),
  },
  {
    id: demoForms.availability,
    name: 'On-call availability',
    facing: 'practitioner',
    needsPatient: false,
    fields: numbered({ type: 'radio', label: 'Can you take calls next week?', options: yesOrNo }),
  },
  {
    id: demoForms.planOfCare,
    name: 'Plan of care review',
    facing: 'practitioner',
    fields: numbered({ type: 'radio', label: 'Do you approve?', options: yesOrNo }, signature),
  },
  {
    id: demoForms.referralFeedback,
    name: 'Referral feedback',
    facing: 'practitioner',
    needsPatient: false,
    isStaffFill: true,
  },
  {
    id: demoForms.emergencyContacts,
    name: 'Emergency contacts',
    allowsEdit: true,
    fields: numbered({ type: 'text', label: 'Whom shall we call first?', isRequired: true }),
  },
];

/**
 * The definitions go in before the entries that refer to them. `addFormDefinition` copies only the
 * top level, so without the deep clone two worlds would share the same field and group arrays, and
 * a change in one would show in the other.
 */
export function addDemoForms(world: World): void {
  definitions.forEach((definition) => addFormDefinition(world, structuredClone(definition)));
  // Gives only an id, a time and a message; the form, the sender and the recipient are left to
  // `addForm`.
  addForm(world, {
    id: 2001,
    sentAt: daysAgo(1),
    message: 'Please fill this in before my next visit.',
  });
  // A half-finished draft: the notes, "element_2", are filled in, but the required "Skin" field,
  // "element_1", is still open. The submission has an id of its own, apart from the entry's.
  addForm(world, {
    id: 2002,
    formId: demoForms.catheterSite,
    state: 'draft',
    recipientId: 34,
    patientId: 62,
    sentAt: daysAgo(2),
    submissionId: 2102,
    answers: { element_2: 'Slight redness at the edge of the dressing.' },
  });
  // This form starts a new fill from the last submission about the same patient, and its sender
  // and recipient are named outright.
  addForm(world, {
    id: 2003,
    formId: demoForms.supplyCount,
    senderId: 35,
    recipientId: 71,
    sentAt: daysAgo(3),
  });
  // Sent nine days ago and submitted a day later, so the two times differ in a list. The "1"
  // answers are ticked checkboxes, and "element_3" is the shared notes field.
  addForm(world, {
    id: 2004,
    formId: demoForms.safetyChecklist,
    state: 'completed',
    sentAt: daysAgo(9),
    isRead: true,
    submissionId: 2104,
    submittedAt: daysAgo(8),
    answers: { element_1: '1', element_2: '1', element_3: 'The hallway light is fixed.' },
  });
}
