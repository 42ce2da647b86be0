import { phoneOf, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { hasBegun } from '../visit-editing/answers';
import { occurrences } from './series';

/**
 * Whoever stands before the door rings the patient, or who looks after them. So a planned visit that has
 * the number of their record gets the new one. A number that was typed for the visit stays.
 */
export function followPhone(world: World, before: Person, after: Person): void {
  const [old, { mobile, countryCode }] = [before, after].map(phoneOf);
  if (!mobile || mobile === old.mobile) return;
  for (const visit of world.visits) {
    const isTheirs = [before.id, ...(before.patientIds ?? [])].includes(visit.patientId);
    if (!isTheirs || visit.phoneNumber !== old.mobile) continue;
    const last = occurrences(visit).at(-1) ?? visit;
    if (hasBegun({ ...visit, ...last })) continue;
    const countryIsoCode = after.countryIsoCode || visit.countryIsoCode;
    Object.assign(visit, {
      phoneNumber: mobile,
      countryCode: countryCode.replace('+', ''),
      countryIsoCode,
    });
  }
}
