/*
 * Answers the search for people with rows in the form that the schedule expects. The route hands
 * its call to `findUsers`, which checks the right to search, narrows the world's people down,
 * sorts them, cuts out one page and only then builds the rows. The two row builders also serve
 * `visitRecord`, for the patient and the assignees of a visit, so a changed column shows up in
 * both places.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { VisitScheduleConstants } from '../../../src/app/core/constants/visit-schedule-constants';
import type { VisitUserRow } from '../../../src/app/schedule-center/visit.records';
import { idsIn } from '../../server/incoming';
import { type Route, type SignedInCall } from '../../server/route';
import { isInPatientGroup, mayReadPatient } from '../../world/patient-access';
import { caregiversOf, hasAccount, isPatient, phoneOf, type Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { requireStaff } from '../rights';

/**
 * Prefers an address of category 1, then the patient's first, and gives an empty text without one.
 * State and zip code form one part, trimmed so that it vanishes when both are empty. With an empty
 * `line2`, the parts "1 Main St", "", "Salem" and "OR 97301" become "1 Main St, Salem, OR 97301".
 */
function shippingAddress(world: World, patient: Person): string {
  const own = world.patientAddresses.filter(({ patientId }) => patientId === patient.id);
  const address = own.find(({ category }) => category === 1) ?? own[0];
  if (!address) return '';
  const { line1, line2, city, state, zipCode } = address;
  return [line1, line2, city, `${state} ${zipCode}`.trim()].filter(Boolean).join(', ');
}

/**
 * Passing undefined as the caregiver has the same effect as leaving it out: the patient's first
 * one is taken. `visitRecord` relies on that.
 */
export function patientRow(
  world: World,
  patient: Person,
  caregiver: Person | undefined = caregiversOf(world.people, patient)[0],
): VisitUserRow {
  const phone = phoneOf(patient);
  // Stays undefined for a patient without caregivers, which turns the caregiver columns into null.
  const caregiverPhone = caregiver && phoneOf(caregiver);
  // `password` carries no password, only "true" or "false" for whether the patient has an account.
  // The country is derived from the dialling code: "+1" gives "us", any other an empty text.
  return {
    userid: String(patient.id),
    displayname: displayName(patient),
    user_type: AppConstants.patientValue,
    dob: patient.dateOfBirth ?? null,
    IdentityValue: patient.mrn ?? null,
    caregiver_userid: caregiver ? String(caregiver.id) : null,
    caregiver_displayname: caregiver ? displayName(caregiver) : null,
    caregiverMobile: caregiverPhone?.mobile ?? null,
    caregiverCountryCode: caregiverPhone?.countryCode ?? null,
    mobile: phone.mobile,
    country_code: phone.countryCode,
    country_iso_code: phone.countryCode === '+1' ? 'us' : '',
    site_id: String(patient.siteIds[0] ?? ''),
    shippingAddress: shippingAddress(world, patient),
    password: String(hasAccount(patient)),
  };
}

export function clinicianRow(world: World, person: Person): VisitUserRow {
  const isPartner = person.group === AppConstants.partnerGroupId;
  return {
    userid: String(person.id),
    displayname: displayName(person),
    user_job_type: isPartner ? '' : person.roleName,
    user_type: isPartner ? AppConstants.partner : AppConstants.staffs,
    organization: world.partners.find(({ id }) => id === person.partnerId)?.name ?? '',
  };
}

function isOfType(person: Person, type: string | undefined, user: Person): boolean {
  switch (type) {
    // Patients are the one type that also depends on who asks: those the user may not read are
    // left out.
    case VisitScheduleConstants.patientSearchParam.type:
      return isPatient(person) && mayReadPatient(user, person);
    case AppConstants.staffs:
      return person.group === AppConstants.staffGroupId;
    case AppConstants.partners:
      return person.group === AppConstants.partnerGroupId;
    // Without a type, or with an unknown one, staff and partners alike are found, but nobody of
    // the patient group.
    default:
      return !isInPatientGroup(person);
  }
}

function findUsers({ query, queryLists, user }: SignedInCall, world: World): VisitUserRow[] {
  requireStaff(user, 'Only staff may search for people.');
  const siteIds = idsIn(queryLists['siteId'] ?? query['siteId']);
  // An empty keyword matches everyone, since every text includes the empty one.
  const keyword = (query['searchKeyword'] ?? '').trim().toLowerCase();
  const offset = Number(query['offset']) || 0;
  // The page is cut after filtering and sorting, so offsets count matches: offset 20 with limit 10
  // gives the 21st to the 30th. `filter` has made a new array by then, so sorting leaves the
  // world's own order alone.
  return world.people
    .filter((one) => !one.branchId && ['active', 'none'].includes(one.account))
    .filter((one) => isOfType(one, query['type'], user))
    .filter((one) => !query['id'] || one.id === Number(query['id']))
    .filter((one) => !siteIds.length || one.siteIds.some((id) => siteIds.includes(id)))
    .filter((one) => `${displayName(one)} ${one.mrn ?? ''}`.toLowerCase().includes(keyword))
    .sort((a, b) => displayName(a).localeCompare(displayName(b)))
    .slice(offset, offset + (Number(query['limit']) || AppConstants.offset))
    .map((one) => (isPatient(one) ? patientRow(world, one) : clinicianRow(world, one)));
}

export const userListRoute: Route = {
  method: 'GET',
  server: 'visits',
  endpoint: ApiEndpoints.userList,
  answer: (call, { world }) => ({ success: true, data: { response: findUsers(call, world) } }),
};
