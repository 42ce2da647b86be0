/*
 * Adds one item after another to the demo world for a single patient and announces each as soon as
 * it exists: a request that a contact look after the patient, a completed form, a visit, a chat
 * message, a document request and an open form. A last mail gathers them behind the patient's home
 * link. Nothing is returned; the outcome is the records in the shared world and the messages sent
 * about them.
 */
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { Platform } from '../../platform';
import { addContact } from '../../world/builders';
import { daysAgo } from '../../world/clock';
import { demoAccounts } from '../../world/people';
import { switchOn } from '../../world/settings';
import { addDemoRequest, demoTypes } from '../documents/demo-documents';
import { mailRequestLink } from '../documents/request-links';
import { askToLookAfter } from '../enrolment/contacts';
import { mailCompletedCopies, mailFormLink } from '../forms/announcements';
import { demoForms } from '../forms/demo-forms';
import { addForm } from '../forms/entries';
import { postMessage } from '../messaging/announcements';
import { addRoom } from '../messaging/builders';
import { shownWall } from '../visit-editing/history';
import { nursingCare } from '../visits/catalogue';
import { fromToday } from '../visits/series';
import { mailVisitLink } from '../visits/visit-link';
import { addVisit } from '../visits/visits';
import { homeLink } from './mail-link';

/** Alice Whitney, who has no account. */
export const linkPatientId = 131;

/** One link of each flow. Links hold the port, so this runs once the platform listens. */
export function sendDemoLinks(platform: Platform): void {
  const { world } = platform;
  const patient = world.person(linkPatientId);
  const nurse = world.person(demoAccounts.nurse);
  // Spread into the completed form and again into the last one, so both are the same weekly check
  // for the same recipient. Only the first adds a state, dates and answers.
  const toPatient = { recipientId: patient.id, formId: demoForms.weeklyCheck, isAppless: true };

  askToLookAfter(
    world,
    nurse,
    patient,
    addContact(world, [], {
      firstName: 'Paul',
      lastName: 'Whitney',
      username: 'paul.whitney@mail.test',
    }),
  );
  // Submitted seven days ago, so the form falls within the 30 days that the download lists in
  // downloads.ts reach back.
  mailCompletedCopies(
    world,
    addForm(world, {
      ...toPatient,
      state: 'completed',
      sentAt: daysAgo(8),
      submittedAt: daysAgo(7),
      submissionId: world.nextId(),
      answers: { element_1: 'No', element_2: 'A little tired, but better than last week.' },
      copyRecipientIds: [patient.id],
    }),
  );
  const visit = addVisit(world, {
    ...nursingCare,
    patientId: patient.id,
    start: fromToday(world.tenant.timeZone, 1, '13:00'),
    address: '9 Chestnut Street, Larkfield, NY',
  });
  mailVisitLink(world, patient, visit.key, `Your visit on ${shownWall(visit.start)} is scheduled.`);
  // Comes before postMessage, so the setting is already in force when the message is announced.
  switchOn(world, ConfigKeys.enableApplessMessaging);
  postMessage(platform, addRoom(world, { createdBy: nurse.id, memberIds: [patient.id] }), {
    fromId: nurse.id,
    text: 'Good morning. How did you sleep after the infusion?',
  });
  const consent = { name: 'Consent to treatment', typeId: demoTypes.recipient, age: 1 };
  mailRequestLink(
    world,
    addDemoRequest(world, { ...consent, from: nurse.id, to: patient.id }, { isSentAsLink: true }),
  );
  mailFormLink(world, addForm(world, toPatient));
  // The birth date is given away here because the identity check behind the home link can ask for
  // it.
  world.mailbox.notify(
    patient,
    'Your page',
    `See all that is waiting for you: ${homeLink(world, patient)}\n\n(In this demo you are asked for your date of birth: ${patient.dateOfBirth}.)`,
  );
}
