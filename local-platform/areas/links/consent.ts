/*
 * Lets a contact accept a patient's request to be linked, and lets people unsubscribe from
 * notifications. consentDetails shows the request behind a link; the validation route then checks
 * the patient's date of birth and, on a second action, makes the link. The request's status
 * carries the state between these steps: only a pending one can be answered, and only an accepted
 * one gives an enrolment link. Unsubscribing needs no session, since the token in the header names
 * the person.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { fieldsOf } from '../../server/incoming';
import { Refusal, type Route } from '../../server/route';
import type { LinkClaims } from '../../world/link-tokens';
import { hasAccount, type Contact, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { passesCaptcha } from '../captcha';
import { addressMark, link, tie } from '../enrolment/contacts';
import { contactJoinLink } from '../enrolment/joining';
import type { LinkRequest } from '../enrolment/records';
import { limitGuesses } from './guess-limit';

declare module '../../world/world' {
  // Adds the list to the type alone. The unsubscribe route expects the array to exist already and
  // just pushes to it.
  interface World {
    unsubscriptions: { userId: number; feedback: string }[];
  }
}

const wrongBirthDate = "This is not the patient's date of birth. Please check it.";

function requestOf(world: World, contact: Person, patientId: unknown) {
  // The latest request counts: after an accepted one, a newer pending one for the same patient is
  // the one to answer. The id may come as text, hence the conversion.
  return world.linkRequests.findLast(
    (one) => one.contactId === contact.id && one.patientId === Number(patientId),
  );
}

function enrolmentOf(world: World, contact: Person, { askedBy }: LinkRequest) {
  // Somebody with an account has nothing to join, so the link stays empty.
  const isEnrolled = hasAccount(contact);
  return { isEnrolled, enrollmentURL: isEnrolled ? '' : contactJoinLink(world, contact, askedBy) };
}

export function consentDetails(world: World, contact: Person, { itemId, address }: LinkClaims) {
  const request = requestOf(world, contact, itemId);
  // A link that names an address works only while the contact's mark still equals it. A link
  // without one skips this check.
  if (!request || (address && address !== addressMark(contact))) return undefined;
  const { id, firstName, lastName } = world.person(request.patientId);
  const enrollmentURL =
    request.status === 'accepted' ? enrolmentOf(world, contact, request).enrollmentURL : '';
  return {
    patientData: {
      patientId: id,
      firstName,
      lastName,
      associationStatus: request.status,
      enrollmentURL,
    },
  };
}

export const consentRoutes: Route[] = [
  {
    method: 'POST',
    endpoint: ApiEndpoints.associationRequestValidation,
    version: 'v5',
    answer: ({ user, body }, { world }) => {
      const { patientId, dob, action } = fieldsOf(fieldsOf(body)['data']);
      const reply = (success: boolean, message: string) => ({ success, status: { message } });
      const request = requestOf(world, user, patientId);
      if (request?.status !== 'pending') return reply(false, 'This request is no longer open.');
      const patient = world.person(request.patientId);
      // The check runs inside limitGuesses, which gets undefined for a right date and the message
      // for a wrong one. An empty dob fails before the comparison, so it can't match a patient
      // whose date of birth is missing.
      const problem = limitGuesses(world, user, () =>
        dob && dob === patient.dateOfBirth ? undefined : wrongBirthDate,
      );
      if (problem) return reply(false, problem);
      // Confirming changes nothing, and the request stays pending. linkPatient therefore has to
      // send the date again, and passes through the same check.
      if (action === 'confirmDOB') return reply(true, 'The date of birth is right.');
      if (action !== 'linkPatient') throw new Refusal(400, 'This action is not known.');
      // From here on a repeated call ends at the check for a pending request, so the link is made
      // once per request.
      request.status = 'accepted';
      link(user, patient);
      // A caregiver has no relation of their own.
      if (user.contact) {
        tie(user as Contact, patient, { relation: request.relation, status: 'active' });
      }
      return { ...reply(true, 'You are now a contact.'), data: enrolmentOf(world, user, request) };
    },
  },
  {
    method: 'POST',
    endpoint: ApiEndpoints.unsubscribeNotifications,
    open: true,
    answer: ({ headers, body }, { world }) => {
      const { feedback = '', recaptcha } = fieldsOf(body);
      if (!passesCaptcha(world, recaptcha))
        throw new Refusal(400, 'Please show that you are no robot.');
      const { claims } = world.linkTokens.read(headers['id'], 'unsubscribe');
      if (!claims) {
        return {
          status: false,
          message: 'This link is not valid. Please use the one in your latest message.',
        };
      }
      // Replaces whatever was there, so using the link twice leaves the same setting, though each
      // use adds its feedback to the list.
      world.person(claims.userId).optedOutOf = ['email', 'sms'];
      world.unsubscriptions.push({ userId: claims.userId, feedback: String(feedback) });
      return { status: true, message: 'You will get no more notifications from us.' };
    },
  },
];
