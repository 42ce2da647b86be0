import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { Platform } from '../../platform';
import { addContact } from '../../world/builders';
import { daysAgo } from '../../world/clock';
import { demoAccounts } from '../../world/people';
import { switchOn } from '../../world/settings';
import { mailRequestLink } from '../documents/request-links';
import { savedField } from '../documents/request-types';
import { addSignatureRequest } from '../documents/requests';
import { askToLookAfter } from '../enrolment/contacts';
import { mailCompletedCopies, mailFormLink } from '../forms/announcements';
import { demoForms } from '../forms/demo-forms';
import { addForm } from '../forms/entries';
import { postMessage } from '../messaging/announcements';
import { addRoom } from '../messaging/builders';
import { shownWall } from '../visit-editing/history';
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
  const visit = addVisit(world, { patientId: patient.id });
  mailVisitLink(world, patient, visit.key, `Your visit on ${shownWall(visit.start)} is scheduled.`);
  switchOn(world, ConfigKeys.enableApplessMessaging);
  postMessage(platform, addRoom(world, { createdBy: nurse.id, memberIds: [patient.id] }), {
    fromId: nurse.id,
    text: 'Good morning. How did you sleep after the infusion?',
  });
  const fields = [{ ...savedField({ id: world.nextId() }), fieldForUser: patient.id }];
  mailRequestLink(
    world,
    addSignatureRequest(world, {
      name: 'Consent to treatment',
      recipientId: patient.id,
      isSentAsLink: true,
      createdOn: daysAgo(1),
      fields,
    }),
  );
  mailFormLink(world, addForm(world, toPatient));
  world.mailbox.notify(
    patient,
    'Your page',
    `See all that is waiting for you: ${homeLink(world, patient)}\n\n(In this demo you are asked for your date of birth: ${patient.dateOfBirth}.)`,
  );
}
