/*
 * Settles which patient, admission and sites a new room belongs to, and refuses users who have no
 * access to them. The patient is resolved first; where the tenant keeps admissions apart, the
 * admission is looked up next, and its one site takes the place of the patient's sites. The chat
 * routes share the site comparison and the shape of a successful answer.
 */
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Refusal } from '../../server/route';
import { readablePatient } from '../../world/patient-access';
import { isPatient, type Person } from '../../world/people';
import type { World } from '../../world/world';
import type { Admission } from '../admissions/admission-records';

/** The patient whom a new room is about, and where it therefore belongs. */
export interface AboutPatient {
  patientId: number;
  admissionId?: string;
  siteIds: number[];
}

function requirePatient(world: World, user: Person, id: unknown): Person {
  const patient = readablePatient(world, user, id);
  if (!patient || !isPatient(patient)) throw new Refusal(403, 'This patient is not in your care.');
  return patient;
}

/** Where the clinic keeps admissions apart, a chat about a patient must name one of theirs. */
export function aboutPatient(
  world: World,
  user: Person,
  patientId: unknown,
  admissionId: unknown,
): AboutPatient {
  const patient = requirePatient(world, user, patientId);
  if (world.tenant.config[ConfigKeys.enableMultiAdmissions] !== AppConstants.configTrue) {
    return { patientId: patient.id, siteIds: patient.siteIds };
  }
  // String() turns a missing id into the text "undefined", which matches no admission and so leads
  // to the 422. Passed on as undefined, it would make admissionOf fall back to the patient's first
  // admission.
  const admission = admissionOf(world, { patientId: patient.id, admissionId: String(admissionId) });
  if (!admission) throw new Refusal(422, 'Choose an admission of this patient.');
  // The admission's site can differ from the patient's sites, so access to the patient is not
  // enough for staff. Users of the patient group skip this check.
  if (user.group !== AppConstants.patientGroupId && !user.siteIds.includes(admission.siteId)) {
    throw new Refusal(403, 'This admission is at none of your sites.');
  }
  return { patientId: patient.id, admissionId: admission.id, siteIds: [admission.siteId] };
}

/** The patient's first, unless one is named. */
export function admissionOf(
  world: World,
  { patientId, admissionId }: Omit<AboutPatient, 'siteIds'>,
): Admission | undefined {
  return world.admissions.find(
    (one) => one.patientId === patientId && (!admissionId || one.id === admissionId),
  );
}

export function sharesSite(
  one: { siteIds: readonly number[] },
  siteIds: readonly number[],
): boolean {
  // One common site is enough. If either list is empty, the answer is false.
  return one.siteIds.some((id) => siteIds.includes(id));
}

export function succeeded(data: object) {
  return { success: true, status: { code: 200, message: 'OK' }, data };
}
