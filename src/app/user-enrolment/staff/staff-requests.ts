/*
 * Turns the facts of a submitted staff form into the requests of each path: the checks, the
 * addition, the invitation, the sign-up and the referral. The functions are plain mappings that
 * send nothing themselves. They take one StaffFacts object, so the checks and the request after
 * them describe the same draft. The invitation builds on the addition's request and overrides
 * parts of it.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import type { TenantRole, UserCheckRequest, VirtualUserRequest } from '../enrolment.records';
import type { AddChecks } from '../flows/add-flow';
import { Invitee, nameWithBirth } from '../flows/invitation';
import {
  Clinic,
  asVirtualUser,
  countryOf,
  enrolmentRecord,
  isFullInvitation,
  loginOf,
  mobileOf,
  siteRecords,
  sourceOf,
  typedTags,
  unverified,
  userInfoOf,
  virtualUserOf,
} from '../flows/requests';
import type { StaffDraft } from './staff-draft';

/** The colleague at the moment of Submit. */
export interface StaffFacts {
  staff: StaffDraft;
  role: TenantRole;
  appName: string;
  clinic: Clinic;
}

export function staffChecks({ staff, clinic }: StaffFacts): AddChecks {
  // The email is part of the check only when a password is being created. The staff id is trimmed,
  // so ' S-1 ' is looked up as 'S-1'.
  const check: UserCheckRequest = {
    ...(staff.createPassword && { email: staff.userName }),
    operation: AppConstants.operationCheck,
    esiOperation: isPresent(staff.staffId),
    MRNumber: staff.staffId.trim(),
    externalSystemId: clinic.staffSystemId,
    siteIds: staff.siteIds.join(','),
  };
  // Without this check a staff id that is taken would end in a general error.
  const hasId = isPresent(staff.userName) || check.esiOperation;
  const question = { key: 'MESSAGES.ADD_USER_TO_VORABEL', params: { name: nameWithBirth(staff) } };
  // Both checks are the same object. The id check is left undefined when there is neither a user
  // name nor a staff id, while the person check is there in any case.
  return { idCheck: hasId ? check : undefined, personCheck: check, question };
}

/**
 * Shared by the addition and the invitation, so a change here reaches both. Without a home site,
 * homeSiteId is 0; of several, only the first is sent.
 */
export function virtualStaff({ staff, role, clinic }: StaffFacts): VirtualUserRequest {
  return {
    ...virtualUserOf(staff, 'staff'),
    zipcode: staff.zipCode,
    mrn: staff.staffId.trim(),
    externalSystemId: clinic.staffSystemId,
    tenantRoleId: role.id,
    homeSiteId: staff.homeSiteIds[0] ?? 0,
  };
}

export function staffInvitee(facts: StaffFacts): Invitee {
  const { staff, role, appName, clinic } = facts;
  // Decided once, because the record and the source of the virtual user have to agree on it.
  const isFull = isFullInvitation(clinic, staff);
  // Spread after virtualStaff below, so the string form of tenantRoleId replaces the plain
  // role.id. Turning the two spreads round would undo that.
  const roleIds = { tenantRoleId: String(role.id), vorabelRoleId: role.vorabel_role_id };
  // Worked out now, although it is used only after creation, so it reflects the sites at the time
  // of submitting.
  const sites = siteRecords(clinic, staff.siteIds);
  return {
    currentInviteTab: 'staff',
    appName,
    registerUserData: enrolmentRecord(isFull, {
      ...userInfoOf(staff, 'staff', clinic),
      ...loginOf(staff),
      ...roleIds,
      middleName: '',
      sex: '',
      MRNumber: staff.staffId.trim(),
      externalSystemId: clinic.staffSystemId,
      staffRole: role.name,
      tags: typedTags(staff, 'staff'),
      siteIds: staff.siteIds.join(','),
    }),
    virtualUser: {
      ...virtualStaff(facts),
      ...roleIds,
      ...unverified,
      source: sourceOf(isFull),
      userId: staff.userName,
    },
    // Runs on the creation reply and completes it. The site details are added only when the draft
    // and the clinic both have sites. The clinic's ids are converted to numbers for the
    // comparison: home site [7] matches a site with id '7', and a plain comparison would miss it.
    onceCreated: (reply) => ({
      ...asVirtualUser(reply),
      emailVerified: false,
      mobileVerified: false,
      ...(staff.siteIds.length > 0 &&
        clinic.sites.length > 0 && {
          homeSiteId: staff.homeSiteIds[0] ?? 0,
          sites,
          homeSite: clinic.sites
            .filter(({ id }) => staff.homeSiteIds.includes(Number(id)))
            .map(({ id, name }) => ({ siteId: id, siteName: name })),
        }),
    }),
  };
}

/**
 * Here userName carries the email address, while the user name typed in the form travels as
 * userId. Lists become comma-separated text: tags with ids 4 and 9 are sent as '4,9'.
 */
export function signUpRequest({ staff, role, clinic }: StaffFacts) {
  return {
    userName: staff.email,
    displayName: `${staff.firstName}  ${staff.lastName}`,
    firstname: staff.firstName,
    lastname: staff.lastName,
    password: staff.password,
    role: role.vorabel_role_id,
    tenantRole: role.id,
    mail: staff.email,
    country_code: countryOf(staff).countryCode,
    countryIsoCode: staff.countryIsoCode,
    mobile: mobileOf(staff),
    registrationToken: clinic.registrationToken,
    environment: 'test',
    isAccept: true,
    dob: '',
    address: '',
    state: '',
    country: '',
    city: '',
    zip: staff.zipCode,
    patient_associated_id: AppConstants.patientAssociatedId,
    isFamilyMember: false,
    familyMemberName: '',
    companyNursingAgency: '',
    externalSystemId: clinic.staffSystemId,
    MRNumber: staff.staffId.trim(),
    registrationType: Number(AppConstants.duplicateUserRegType.userCenter),
    tags: staff.tags.map(({ tagId }) => tagId).join(','),
    siteIds: staff.siteIds.join(','),
    userId: staff.userName,
    userType: AppConstants.userTypes.staff,
    homeSiteId: staff.homeSiteIds[0] ?? 0,
  };
}

/**
 * The organization comes from the caller, since the facts hold none, and stays undefined if it is
 * not given. The clinic is identified by its registration token, in the tenantId field.
 */
export function referralSignupRequest({ staff, clinic }: StaffFacts, organization?: string) {
  const { firstName, lastName, email } = staff;
  return {
    tenantId: clinic.registrationToken,
    enrollSource: AppConstants.enrollSource,
    enrollType: AppConstants.enrollType,
    userInfo: {
      firstName,
      lastName,
      honorificPrefix: '',
      honorificSuffix: '',
      designation: '',
      organization,
      email,
      mobile: mobileOf(staff),
      ...countryOf(staff),
    },
  };
}
