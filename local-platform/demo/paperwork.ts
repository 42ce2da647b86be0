/*
 * Fills the demo's worklists with forms, documents and deliveries in different stages, from just
 * sent to archived. Two tables describe the forms and documents by people from the cast and by an
 * age, so that they stay recent whenever the demo starts. `addPaperwork` walks through both tables
 * and writes into the world it is given; `addDemoForm` turns a short form row into the fields that
 * `addForm` takes.
 */
import { addDemoRequest, demoTypes, type DemoRequest } from '../areas/documents/demo-documents';
import { demoForms } from '../areas/forms/demo-forms';
import { addForm, type Answers } from '../areas/forms/entries';
import { demoDelivery } from '../areas/profile-support/deliveries';
import { workdaysAgo } from '../world/demo-time';
import type { World } from '../world/world';
import { aisha, ann, clara, edith, george, hannah, helen, henry } from './cast';
import {
  james,
  joan,
  kenji,
  lily,
  maria,
  max,
  nadia,
  nora,
  patrick,
  priya,
  tom,
  wei,
} from './cast';

interface DemoForm {
  form: keyof typeof demoForms;
  from: number;
  to: number;
  /**
   * The patient concerned, where that isn't simply the recipient, as when a father answers for a
   * child.
   */
  about?: number;
  /**
   * In workdays before now, with fractions: of two forms, the one with the larger age was sent
   * earlier.
   */
  age: number;
  message?: string;
  /** In the order of its fields. A form that has them is completed, unless it is a draft. */
  answers?: string[];
  /**
   * Has an effect only together with `answers`; without them the row adds an unanswered form.
   */
  isDraft?: boolean;
  /**
   * Archives the form for its sender and its recipient alike.
   */
  isArchived?: boolean;
}

// prettier-ignore
const forms: DemoForm[] = [
  { form: 'weeklyCheck', from: ann, to: james, age: 0.3, message: 'Before my visit tomorrow, please.' },
  { form: 'supplyCount', from: ann, to: edith, age: 1.6, message: 'So that the next box has all you need.' },
  { form: 'weeklyCheck', from: ann, to: wei, about: lily, age: 0.5 },
  { form: 'weeklyCheck', from: ann, to: wei, about: max, age: 0.5 },
  { form: 'planOfCare', from: ann, to: helen, about: henry, age: 2.3, message: 'The dose changed after his trough.' },
  { form: 'emergencyContacts', from: tom, to: hannah, age: 1.4 },
  { form: 'availability', from: tom, to: nadia, age: 0.6, message: 'We are short on the weekend.' },
  { form: 'supplyCount', from: ann, to: nora, age: 2.7, answers: ['9', '2'] },
  { form: 'catheterSite', from: ann, to: ann, about: kenji, age: 3.4, answers: ['Intact', 'No drainage. Length outside the skin unchanged at 3 cm.'], isDraft: true },
  { form: 'safetyChecklist', from: tom, to: joan, age: 11, answers: ['1', '1', 'We have moved the rug from the hallway.'] },
  { form: 'supplyCount', from: ann, to: wei, about: max, age: 4.1, answers: ['12', '4'] },
  { form: 'supplyCount', from: ann, to: wei, about: lily, age: 12.8, answers: ['6', '2'], isArchived: true },
  { form: 'availability', from: tom, to: nadia, age: 7.5, answers: ['Yes'] },
  { form: 'mileage', from: tom, to: tom, age: 2.2, answers: ['18'], isDraft: true },
  { form: 'mileage', from: nadia, to: nadia, age: 1.3, answers: ['42'], isDraft: true },
  { form: 'supplyCount', from: ann, to: maria, age: 12.4, answers: ['14', '3'], isArchived: true },
  { form: 'supplyCount', from: tom, to: joan, age: 10.2, answers: ['20', '2'], isArchived: true },
  { form: 'availability', from: tom, to: nadia, age: 14.5, answers: ['No'], isArchived: true },
];

function addDemoForm(world: World, demo: DemoForm): void {
  const { form, from, to, about, age, message = '', isDraft, isArchived } = demo;
  // A fifth of a workday after sending: a form of age 2.7 is answered at 2.5. An age below 0.2
  // would turn the argument negative; the smallest in the table is 0.3.
  const answeredAt = workdaysAgo(age - 0.2);
  // Fields are numbered from one, so `['9', '2']` becomes `element_1: '9'` and `element_2: '2'`.
  // An answer left out in the middle would move the later ones to the wrong fields.
  const answers: Answers = Object.fromEntries(
    (demo.answers ?? []).map((value, index) => [`element_${index + 1}`, value]),
  );
  // Spreading undefined adds nothing, so a row without answers leaves state and submission to
  // `addForm`. A draft gets answers and a submission id, but no `submittedAt`. Only answered rows
  // draw that id from the world here, so adding one moves the ids handed out after it.
  addForm(world, {
    formId: demoForms[form],
    senderId: from,
    recipientId: to,
    patientId: about,
    sentAt: workdaysAgo(age),
    message,
    ...(demo.answers && { answers, isRead: true, submissionId: world.nextId() }),
    ...(demo.answers &&
      (isDraft ? { state: 'draft' } : { state: 'completed', submittedAt: answeredAt })),
    ...(isArchived && { archivedAt: { [from]: answeredAt, [to]: answeredAt } }),
  });
}

/**
 * The keys of `demoTypes` tell the parties, the local names tell the paper. In the table below
 * each document name goes with one of these types, and a new row should keep that pairing.
 */
const { recipient: consent, approver: financial } = demoTypes;
const { delegatedStaffAndRecipient: training, senderAndRecipient: plan } = demoTypes;

// prettier-ignore
const documents: DemoRequest[] = [
  { name: 'Consent to home infusion', typeId: consent, from: ann, to: hannah, age: 0.4 },
  { name: 'Pump training record', typeId: training, from: ann, to: aisha, age: 2.1 },
  { name: 'Financial agreement', typeId: financial, from: tom, to: joan, about: george, age: 1.3 },
  { name: 'Consent to home infusion', typeId: consent, from: tom, to: clara, age: 2.6 },
  { name: 'Plan of treatment', typeId: plan, from: priya, to: nadia, about: patrick, age: 0.8 },
  { name: 'Consent to home infusion', typeId: consent, from: ann, to: wei, about: lily, age: 0.7 },
  { name: 'Consent to home infusion', typeId: consent, from: ann, to: wei, about: max, age: 0.7 },
  { name: 'Financial agreement', typeId: financial, from: tom, to: wei, about: max, age: 5.9, state: 'signed' },
  { name: 'Financial agreement', typeId: financial, from: tom, to: wei, about: lily, age: 13.4, state: 'archived' },
  { name: 'Pump training record', typeId: training, from: ann, to: maria, age: 12, state: 'signed' },
  { name: 'Financial agreement', typeId: financial, from: tom, to: james, age: 5.4, state: 'signed' },
  { name: 'Plan of treatment', typeId: plan, from: priya, to: nadia, about: clara, age: 6.3, state: 'signed' },
  { name: 'Consent to home infusion', typeId: consent, from: tom, to: joan, about: george, age: 13.7, state: 'archived' },
  { name: 'Plan of treatment', typeId: plan, from: priya, to: nadia, about: nora, age: 13.2, state: 'archived' },
];

/** Forms and documents in every worklist of every demo account, and the deliveries of the father of two. */
export function addPaperwork(world: World): void {
  forms.forEach((form) => addDemoForm(world, form));
  documents.forEach((document) => addDemoRequest(world, document));
  // These go straight into the world's list, a pair on each line, one for each child. Nothing here
  // looks for existing entries, so a second run would add them again.
  world.deliveries.push(demoDelivery(4150, lily, 2, 0.2), demoDelivery(4151, max, 2, 0.4));
  world.deliveries.push(demoDelivery(4020, lily, 4, 5), demoDelivery(4021, max, 4, 6));
}
