import { hasAccount } from '../../world/people';
import type { World } from '../../world/world';
import { mailLink } from '../links/mail-link';
import type { Visit } from './visits';

/** Patients with an account hear of their visits in the app. */
export function mailVisitLink(world: World, visit: Visit): void {
  const patient = world.person(visit.patientId);
  if (hasAccount(patient) || visit.state === 'draft' || !visit.notifiesPatient) return;
  mailLink(world, patient, {
    flow: 'visit-view',
    itemId: visit.key,
    subject: 'Your visit',
    text: `${world.tenant.name} has planned a visit for you`,
  });
}
