/*
 * Turns a sender's request into one form per addressee and lets that sender remind people of it
 * later. Sending reduces the request to pairs of recipient and patient, checks them all, and only
 * then adds forms and mails links. A reminder updates the existing form and records a sending of
 * its own in `world.formReminders`. After a send it is the client that emits the socket event on
 * which apps reload, whereas a reminder is announced from here.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route, type SignedInCall } from '../../server/route';
import type { SocketAnswers } from '../../server/sockets';
import { added } from '../../world/builders';
import { nowInSeconds } from '../../world/clock';
import { isInPatientGroup, mayReadPatient } from '../../world/patient-access';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import { announceForm, mailFormLink } from '../forms/announcements';
import { requireDefinition, type FormDefinition } from '../forms/definitions';
import { addForm, fillersOf, requireForm, worklistOf, type FormEntry } from '../forms/entries';
import { copyRecipientsOf, ofAdmission } from '../forms/fills';
import { refuseIfUnsubscribed } from '../links/mail-link';
import { requirePatient } from '../rights';
import { mayReceive, requireFormSender } from './rights';

/** A pending form that was sent again. It stays one form, so that its earlier links still work. */
export interface FormReminder {
  /** The `sentId` of this sending. */
  id: number;
  /**
   * The `id` of the form in `world.forms`, which stays the same however many reminders point to
   * it.
   */
  entryId: number;
  /**
   * In seconds; the form's own `sentAt` is set to the same value.
   */
  sentAt: number;
}

/**
 * This widens the type alone and creates no arrays: both must exist on the world before the
 * handlers below use them.
 */
declare module '../../world/world' {
  interface World {
    formReminders: FormReminder[];
    /** What senders' apps have asked for; this platform has no clock that would send them. */
    scheduledFormReminders: { entryId: number; settings: Record<string, unknown> }[];
  }
}

/**
 * Who fills the form in and about whom. `patientId` stays undefined when a practitioner form goes
 * out without a patient.
 */
type Addressee = Pick<FormEntry, 'recipientId' | 'patientId'>;

const success = { success: 'true', status: AppConstants.statusSuccess };

export const sendingRoutes: Route[] = [
  { method: 'POST', endpoint: ApiEndpoints.sendForm, answer: send },
  { method: 'POST', endpoint: ApiEndpoints.resendFormToRecipients, answer: remind },
  {
    method: 'POST',
    endpoint: ApiEndpoints.initiateFormReminder,
    answer: ({ user, body }, { world }) => {
      const settings = fieldsOf(fieldsOf(body)['otherData']);
      // The ownership check comes before the push, so a refused request stores nothing. What is
      // stored is the form's own id, next to the settings as they came.
      const { id: entryId } = requireOwnSending(world, settings['sentId'], user);
      world.scheduledFormReminders.push({ entryId, settings });
      return success;
    },
  },
];

export const sendingEvents: SocketAnswers = {
  // Clients may name anybody: only those who have a form of this sender are told.
  [SocketEvents.sendFormsToRecipients]: ({ user }, [entries], { world, sockets }) => {
    // An id that isn't a plain number becomes NaN here and so matches no recipient.
    const named = entries.map(({ userid }) => Number(userid));
    const told = world.forms
      .filter(({ state, senderId }) => state !== 'draft' && senderId === user.id)
      .filter(({ recipientId }) => named.includes(recipientId))
      .flatMap((form) => fillersOf(world, form));
    // The sender's own apps are told too, even if no form matched. The set keeps somebody who
    // fills several of these forms from getting the event more than once.
    new Set([...told, user]).forEach((one) => sockets.send(one, SocketEvents.formPolling, {}));
  },
};

/** The sender's app announces it, with the answer in hand. */
function send({ user, body }: SignedInCall, { world }: Platform) {
  requireFormSender(user);
  const fields = fieldsOf(body);
  const definition = requireDefinition(world, fields['form_id']);
  if (!definition.isActive) throw new Refusal(409, 'This form is no longer in use.');
  const addressees =
    definition.facing === 'practitioner'
      ? practitionersOf(world, user, definition, fields)
      : patientsOf(world, user, definition, fields);
  // All or nothing: this runs before the first `addForm`, so one unsuitable recipient among ten
  // means that none of the ten gets a form.
  if (
    !addressees.every(({ recipientId }) => mayReceive(definition, user, world.person(recipientId)))
  ) {
    throw new Refusal(403, "This form can't go to one of these recipients.");
  }
  // An empty list passes the check above, because `every` is true of no elements. It has to stop
  // here, since the answer below reads `sent[0]`.
  if (addressees.length === 0) return { success: 'false', status: AppConstants.statusFailure };

  const { formSendMode, applessMode, admissionId } = fields;
  const copyRecipientIds = copyRecipientsOf(world, user, fields['copyOfRecipient']);
  // Each form gets its own copy of the recipients' array, so that changing one form's list later
  // leaves its siblings alone.
  const sent = addressees.map((addressee) =>
    addForm(world, {
      ...addressee,
      ...ofAdmission(world, addressee.patientId, admissionId),
      formId: definition.id,
      senderId: user.id,
      message: String(fields['message'] ?? ''),
      isAppless: !!applessMode,
      copyRecipientIds: [...copyRecipientIds],
    }),
  );
  sent.filter(({ isAppless }) => isAppless).forEach((form) => mailFormLink(world, form));
  // `send_to` has an entry per form, but `sentId` names the first form only: forms 11, 12 and 13
  // are answered with "11".
  const send_to = sent.map(({ recipientId }) => String(recipientId));
  return { ...success, send_to, formSendMode, applessMode, sentId: String(sent[0].id) };
}

function practitionersOf(
  world: World,
  user: Person,
  { needsPatient }: FormDefinition,
  { recipients, practitionerAssociatePatient }: Record<string, unknown>,
): Addressee[] {
  // Only the first patient counts, and all practitioners of this sending share that one. The
  // patient is checked if the form needs one or if the sender named one anyway; otherwise the
  // forms carry none.
  const [patientId] = listOf(practitionerAssociatePatient);
  const patient = needsPatient || patientId ? requirePatient(world, user, patientId) : undefined;
  return listOf(recipients).map((id) => {
    const practitioner = world.people.find((one) => one.id === Number(id));
    if (!practitioner) throw new Refusal(404, 'We have no such practitioner.');
    return { recipientId: practitioner.id, patientId: patient?.id };
  });
}

/** Somebody who is named and in a tagged group too gets the form once. */
function patientsOf(
  world: World,
  user: Person,
  definition: FormDefinition,
  { recipients, tagRecipients }: Record<string, unknown>,
): Addressee[] {
  // "601,,602" becomes [601, 602]. Blanks must go before the conversion, as `Number('')` would
  // make them group 0, which the check below would then look for.
  const tagIds = String(tagRecipients || '')
    .split(',')
    .filter(Boolean)
    .map(Number);
  if (!tagIds.every((id) => definition.userTagIds.includes(id))) {
    throw new Refusal(403, "This form can't go to one of these groups.");
  }
  // Members whom the form may not reach are left out quietly here, while a person named outright
  // makes the whole sending fail. Person 71 with patients 62 and 63 yields "71--62" and "71--63";
  // somebody without `patientIds` yields the plain id, and an empty `patientIds` yields nothing.
  const tagged = world.people
    .filter((one) => isInPatientGroup(one) && mayReceive(definition, user, one))
    .filter(({ userTagIds }) => userTagIds?.some((id) => tagIds.includes(id)))
    .flatMap(
      ({ id, patientIds }) => patientIds?.map((ofPatient) => `${id}--${ofPatient}`) ?? [String(id)],
    );
  return listOf([...listOf(recipients), ...tagged]).map((id) => {
    // The last part is the patient, and a part before it is the person who acts for them: "71--62"
    // goes to 71 about 62, while "62" goes to patient 62 directly.
    const ids = id.split('--');
    const patient = requirePatient(world, user, ids.at(-1));
    const recipient = ids.length > 1 ? relativeOf(world, patient, ids[0]) : patient;
    return { recipientId: recipient.id, patientId: patient.id };
  });
}

/**
 * Refuses an unknown id, somebody outside the patient group and somebody who may not read this
 * patient with the same answer.
 */
function relativeOf(world: World, patient: Person, id: string): Person {
  const found = world.people.find((one) => one.id === Number(id));
  if (!found || !isInPatientGroup(found) || !mayReadPatient(found, patient)) {
    throw new Refusal(404, 'This person does not act for the patient.');
  }
  return found;
}

/**
 * Works only while the form is pending in the sender's own view; otherwise the client gets a
 * failure status, not a refusal.
 */
function remind({ user, body }: SignedInCall, platform: Platform) {
  const { world } = platform;
  const { previousSendId, formSendMode } = fieldsOf(body);
  const form = requireOwnSending(world, previousSendId, user);
  if (worklistOf(world, form, user) !== 'pending') return { status: AppConstants.statusFailure };

  // Must come before the changes below, so that a refused reminder leaves neither a record nor a
  // new sending time.
  if (formSendMode === AppConstants.appless)
    refuseIfUnsubscribed(world, world.person(form.recipientId), user);

  const sentAt = nowInSeconds();
  const { id } = added(world.formReminders, { id: world.nextId(), entryId: form.id, sentAt });
  // The form takes the new time in lists ordered by sending, and counts as unread again unless the
  // sender is also its recipient.
  Object.assign(form, { sentAt, isRead: form.recipientId === user.id });
  if (formSendMode === AppConstants.appless) mailFormLink(world, form, true);
  // Comes last, because the apps fetch their lists again on this event and should find the updated
  // form.
  announceForm(platform, form);
  return { ...success, sentId: String(id) };
}

function requireOwnSending(world: World, id: unknown, user: Person): FormEntry {
  const form = requireForm(world, id, user);
  if (form.senderId !== user.id) throw new Refusal(403, 'Only its sender can remind of a form.');
  return form;
}

/**
 * Brings one id, an array or nothing to distinct strings in their first order: null gives [], 5
 * gives ["5"] and [5, "5", 7] gives ["5", "7"].
 */
function listOf(ids: unknown): string[] {
  return [...new Set([ids ?? []].flat().map(String))];
}
