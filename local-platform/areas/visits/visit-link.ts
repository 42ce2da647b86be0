import { isInPatientGroup } from '../../world/patient-access';
import { hasAccount, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { mailLink } from '../links/mail-link';

/**
 * Patients with an account hear of their visits in the app; staff get a link too, for the road.
 * @param visitKey none for a visit that is gone
 */
export function mailVisitLink(
  world: World,
  person: Person,
  visitKey: string | undefined,
  news: string,
): void {
  if (isInPatientGroup(person) && hasAccount(person)) return;
  const subject = 'Your visit';
  if (!visitKey) return world.mailbox.notify(person, subject, news);
  mailLink(world, person, {
    flow: 'visit-view',
    itemId: visitKey,
    subject,
    text: `${news} Open it here`,
  });
}
