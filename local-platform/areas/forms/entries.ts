import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Refusal } from '../../server/route';
import { added } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import { isInPatientGroup, mayReadPatient } from '../../world/patient-access';
import { caregiversOf, demoAccounts, isOutsider, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { requireDefinition } from './definitions';

/**
 * Values by field id. Dates are "2026-12-26", times "14:05", signatures data URLs, and files their
 * names in `world.files`.
 */
export type Answers = Record<string, string>;

/** One sending or one draft of a form. Its id is the worklists' `id` and `sent_id`. */
export interface FormEntry {
  id: number;
  /** Of `world.formDefinitions`. */
  formId: number;
  /** A form that allows edits stays pending once it is submitted. */
  state: 'draft' | 'pending' | 'completed';
  senderId: number;
  /** Who is to fill it: a patient, a caregiver or contact, a practitioner, or the sender of a staff form. */
  recipientId: number;
  /** Whom it is about. */
  patientId?: number;
  admissionId?: string;
  siteId: number;
  message: string;
  /** It went out as a link. */
  isAppless: boolean;
  copyRecipientIds: number[];
  /** Seconds since the epoch, like the other times. */
  sentAt: number;
  updatedAt: number;
  updatedBy: number;
  /** The recipient has opened it. */
  isRead: boolean;
  answers: Answers;
  /** Set once answers were kept, also as a draft. */
  submissionId?: number;
  submittedAt?: number;
  /** Of a form that was signed on a phone without a network. */
  signatureLog?: string;
  /** What a partner system said of its patient at the launch. */
  partnerData?: Record<string, string>;
  /** When each user archived it, by user id. */
  archivedAt: Record<number, number | undefined>;
  /** A cancelled form is archived for everybody. */
  cancellation?: { byId: number; at: number; reason: string };
}

export type Worklist = FormEntry['state'] | 'archived';

declare module '../../world/world' {
  interface World {
    forms: FormEntry[];
  }
}

/** By default the weekly check, pending between the nurse and the patient. */
export function addForm(world: World, fields: Partial<FormEntry> = {}): FormEntry {
  const { senderId = demoAccounts.nurse, recipientId = demoAccounts.patient } = fields;
  const recipient = world.person(recipientId);
  const ownPatientId = recipient.patientIds?.[0] ?? recipientId;
  const { patientId = isInPatientGroup(recipient) ? ownPatientId : undefined } = fields;
  const { sentAt = nowInSeconds() } = fields;
  return added(world.forms, {
    id: world.nextId(),
    formId: 503,
    state: 'pending',
    siteId: world.person(patientId ?? senderId).siteIds[0],
    message: '',
    isAppless: false,
    copyRecipientIds: [],
    updatedAt: fields.submittedAt ?? sentAt,
    updatedBy: senderId,
    isRead: senderId === recipientId,
    answers: {},
    archivedAt: {},
    ...fields,
    senderId,
    recipientId,
    patientId,
    sentAt,
  });
}

/** The worklist in which the user finds the form; none when it is not theirs to see. */
export function worklistOf(world: World, form: FormEntry, user: Person): Worklist | undefined {
  if (form.state === 'draft') return mayEditDraft(world, form, user) ? 'draft' : undefined;
  if (user.id !== form.senderId && !fillersOf(world, form).includes(user)) return undefined;
  return form.cancellation || form.archivedAt[user.id] ? 'archived' : form.state;
}

/** With collaborative editing, staff share the drafts about the patients of their sites. */
function mayEditDraft(world: World, form: FormEntry, user: Person): boolean {
  if (user.id === form.senderId) return true;
  return (
    world.tenant.config[ConfigKeys.enableCollaborateEdit] === AppConstants.configTrue &&
    !isInPatientGroup(user) &&
    form.patientId !== undefined &&
    mayReadPatient(user, world.person(form.patientId))
  );
}

/** Somebody else's form is refused just as one that does not exist. */
export function requireForm(
  world: World,
  id: unknown,
  user: Person,
  refusal = 'We have no such form.',
): FormEntry {
  const form = world.forms.find((one) => one.id === Number(id));
  if (!form || !worklistOf(world, form, user)) throw new Refusal(404, refusal);
  return form;
}

/** What goes to a patient is the caregivers' too: the patient may be a child. */
export function fillersOf(world: World, { recipientId, patientId, state }: FormEntry): Person[] {
  const recipient = world.person(recipientId);
  const isOpen = state !== 'completed';
  if (isOpen && patientId && isOutsider(recipient, { id: patientId })) return [];
  return [recipient, ...caregiversOf(world.people, { id: recipientId })];
}

export function mayFill(world: World, form: FormEntry, user: Person): boolean {
  if (form.cancellation || form.state === 'completed') return false;
  return form.state === 'draft'
    ? mayEditDraft(world, form, user)
    : fillersOf(world, form).includes(user);
}

export function nameOfForm(world: World, form: FormEntry): string {
  return requireDefinition(world, form.formId).name;
}
