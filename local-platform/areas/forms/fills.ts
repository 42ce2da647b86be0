/*
 * Works out who fills a form about whom, and with which answers it starts. `newFill` turns the
 * parameters of a page into a draft without storing it: it settles the chosen person, then the
 * patient, then the admission, and refuses at the first that does not fit. Defaults and the last
 * submitted answers are offered separately for the caller to combine, and `keepAnswers` writes the
 * result to an entry.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { numbersOf } from '../../server/incoming';
import { Refusal } from '../../server/route';
import { nowInSeconds } from '../../world/clock';
import { isInPatientGroup, mayReadPatient, readablePatient } from '../../world/patient-access';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { requireFormSender } from '../form-center/rights';
import type { FormDefinition } from './definitions';
import type { Answers, FormEntry } from './entries';

type Query = Record<string, string | undefined>;

export type NewFill = Partial<FormEntry> & Pick<FormEntry, 'recipientId'>;

export function requireRightToFill(definition: FormDefinition, user: Person): void {
  requireFormSender(user);
  if (!definition.isActive) throw new Refusal(410, 'This form is no longer in use.');
}

/** The draft that a fill becomes once it is saved, from the parameters of its page. */
export function newFill(
  world: World,
  definition: FormDefinition,
  user: Person,
  query: Query,
): NewFill {
  // "12--7" means contact 12 acting for patient 7. A plain "12" leaves the patient to `patientId`,
  // and an absent parameter gives an empty string, which is why `||` and not `??` falls back to
  // the other parameters below.
  const [contactId, ofContact] = (query['alternateSelectedId'] ?? '').split('--');
  const chosen = chosenPerson(world, user, contactId || query['recipientId']);
  const patient = patientOf(world, user, chosen, ofContact || query['patientId']);
  const isForPatient = definition.facing === 'patient';
  if (!patient && (definition.needsPatient || isForPatient)) {
    throw new Refusal(400, 'This form needs a patient.');
  }
  // The user's right to the patient is checked in `patientOf`; here the recipient needs it as
  // well.
  if (isForPatient && patient && !mayReadPatient(chosen, patient)) {
    throw new Refusal(403, 'This recipient does not act for the patient.');
  }
  // A patient form goes to the chosen person and a staff form stays with the user. Any other kind
  // is handed over unless the chosen person belongs to the patient group; then the user fills it
  // and the patient is only its subject.
  const isHandedOver = isForPatient || (definition.facing !== 'staff' && !isInPatientGroup(chosen));
  return {
    formId: definition.id,
    state: 'draft',
    senderId: user.id,
    recipientId: isHandedOver ? chosen.id : user.id,
    patientId: patient?.id,
    ...ofAdmission(world, patient?.id, query['admissionId']),
    isAppless: query['formSendMode'] === AppConstants.appless,
    copyRecipientIds: copyRecipientsOf(world, user, query['copyOfRecipient']),
    ...(query['patientMRN'] && {
      partnerData: {
        patientMRN: query['patientMRN'],
        patientData: query['patientData'] ?? '',
        externalDocumentId: query['externalDocumentId'] ?? '',
      },
    }),
  };
}

/** @param ids joined by commas */
export function copyRecipientsOf(world: World, user: Person, ids: unknown): number[] {
  // "12,15" gives persons 12 and 15. One id that cannot be found refuses the whole list.
  return numbersOf(String(ids ?? '').match(/\d+/g)).map(
    (id) => chosenPerson(world, user, String(id)).id,
  );
}

function chosenPerson(world: World, user: Person, id: string | undefined): Person {
  const person = id ? world.people.find((one) => one.id === Number(id)) : user;
  // Without an id the user is meant. A patient whom the user may not read gets the same answer as
  // an id that does not exist, so the reply does not tell them apart.
  if (!person || (isInPatientGroup(person) && !mayReadPatient(user, person))) {
    throw new Refusal(404, 'We have no such person.');
  }
  return person;
}

/** A caregiver stands for their patient. */
function patientOf(world: World, user: Person, chosen: Person, id?: string): Person | undefined {
  // An id that was given wins. Otherwise a caregiver with `patientIds` [7] yields 7, a patient
  // yields their own id, and a staff member yields no patient at all.
  const wanted = id || (isInPatientGroup(chosen) ? (chosen.patientIds?.[0] ?? chosen.id) : '');
  if (!wanted) return undefined;
  const patient = readablePatient(world, user, wanted);
  if (!patient) throw new Refusal(404, 'We have no such patient.');
  return patient;
}

/** A form for one of the patient's stays belongs to the site of that stay. */
export function ofAdmission(world: World, patientId: number | undefined, id: unknown) {
  if (!id) return undefined;
  const admission = world.admissions.find((one) => one.id === id && one.patientId === patientId);
  if (!admission) throw new Refusal(404, 'The patient has no such admission.');
  // Spread into a new fill, this `siteId` replaces the one that `addForm` would take from the
  // patient.
  return { admissionId: admission.id, siteId: admission.siteId };
}

export function emptyAnswers({ fields }: FormDefinition): Answers {
  return Object.fromEntries(fields.map(({ id, initial = '' }) => [id, initial]));
}

/** Nobody signs or uploads by leaving things as they were last time. */
export function previousAnswers(
  world: World,
  definition: FormDefinition,
  patientId: number | undefined,
): Answers {
  if (!definition.populatesPrevious || patientId === undefined) return {};
  const last = world.forms
    .filter((one) => one.formId === definition.id && one.patientId === patientId)
    .filter((one) => one.submittedAt && !one.cancellation)
    .sort((a, b) => Number(a.submittedAt) - Number(b.submittedAt))
    .at(-1);
  // Empty earlier answers are left out, so that spreading the result over the defaults does not
  // blank them. Without an earlier form the result is empty.
  return Object.fromEntries(
    definition.fields
      .filter(({ id, type }) => type !== 'signature' && type !== 'file' && last?.answers[id])
      .map(({ id }) => [id, last?.answers[id] ?? '']),
  );
}

export function keepAnswers(world: World, form: FormEntry, user: Person, answers: Answers): void {
  // The answers are replaced, not merged, so callers have to pass the complete set. The submission
  // id is given once and survives later saves.
  form.answers = answers;
  form.submissionId ??= world.nextId();
  form.updatedAt = nowInSeconds();
  form.updatedBy = user.id;
}
