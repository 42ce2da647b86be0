/*
 * Turns the checked partner form into the requests of the enrolment. PartnerFacts goes in, and out
 * come the checks and the virtual user for adding, or an Invitee for inviting. The functions send
 * nothing and leave their arguments unchanged. Both kinds of Invitee build on invitedPartner and
 * delegationFields, but they enrol different people: partnerInvitee the partner, delegateeInvitee
 * the delegatee, with the partner listed as delegator. In the merged records later keys win, so
 * the order of the spreads matters.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { generateUniqueId } from '../../core/helpers/ids';
import type { DelegatedRole, TenantRole, VirtualUserRequest, WireId } from '../enrolment.records';
import type { PersonDraft, Placement } from '../fields/person-draft';
import type { AddChecks } from '../flows/add-flow';
import { Invitee, nameWithBirth } from '../flows/invitation';
import {
  Clinic,
  asVirtualUser,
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

const { yesValue, noValue } = AppConstants;

export interface PartnerDraft extends PersonDraft, Placement {
  /**
   * Empty until a role is chosen. It is text here, while the requests take the id from the role
   * record.
   */
  roleId: string;
  /**
   * Requests carry just the first entry as homeSiteId, or 0 when the list is empty.
   */
  homeSiteIds: number[];
  companyNursingAgency: string;
  /** Delegated staff are enrolled, who act for this partner. */
  partnerOnbehalf: boolean;
  /** The partner is then invited as well. */
  sendInvitation: boolean;
}

export interface DelegateeDraft extends PersonDraft {
  roleId: string;
}

/** The partner at the moment of Submit. */
export interface PartnerFacts {
  partner: PartnerDraft;
  role: TenantRole;
  appName: string;
  clinic: Clinic;
}

export interface DelegateeFacts {
  delegatee: PersonDraft;
  role: DelegatedRole;
  /** The provider's user id, where the clinic knows them already. */
  delegatorId?: WireId;
}

export function partnerChecks({ partner }: PartnerFacts): AddChecks {
  const idCheck = {
    operation: AppConstants.operationCheck,
    esiOperation: false,
    siteIds: partner.siteIds.join(','),
  };
  const names = { firstname: partner.firstName, lastname: partner.lastName };
  const params = { name: nameWithBirth(partner) };
  // Both checks share the same operation and sites; the one by person adds the names.
  return {
    idCheck,
    personCheck: { ...names, ...idCheck },
    question: { key: 'MESSAGES.ADD_USER_TO_VORABEL', params },
    questionOfNamesake: { key: 'MESSAGES.ADD_NAMESAKE', params },
  };
}

export function virtualPartner({ partner, role }: PartnerFacts): VirtualUserRequest {
  return {
    ...virtualUserOf(partner, 'partner'),
    companyNursingAgency: partner.companyNursingAgency,
    tenantRoleId: role.id,
    homeSiteId: partner.homeSiteIds[0] ?? 0,
  };
}

function invitedPartner(facts: PartnerFacts, userId: string, source: string): VirtualUserRequest {
  const vorabelRoleId = facts.role.vorabel_role_id;
  // The fields after virtualPartner replace any of the same name in it. The callers choose userId
  // and source: partnerInvitee passes the user name, delegateeInvitee the email.
  return { ...virtualPartner(facts), ...unverified, vorabelRoleId, userId, source };
}

/**
 * The tags are the partner's even when a delegatee is enrolled. Each call generates a new
 * delegatorReferenceId, so two records built from the same facts differ in it.
 */
function delegationFields(partner: PartnerDraft, delegators: object[]) {
  return {
    isDelegatee: yesValue,
    staffId: '',
    delegatorReferenceId: generateUniqueId(1),
    patients: [],
    tags: typedTags(partner, 'partner'),
    virtualUserId: '',
    delegators,
  };
}

export function partnerInvitee(facts: PartnerFacts): Invitee {
  const { partner, role, appName, clinic } = facts;
  // The fields named one by one stand after the spreads, so the role's ids and the undefined
  // countryIsoCode replace whatever the spreads brought.
  return {
    currentInviteTab: 'partner',
    appName,
    registerUserData: enrolmentRecord(isFullInvitation(clinic, partner), {
      ...userInfoOf(partner, 'partner', clinic),
      ...loginOf(partner),
      ...delegationFields(partner, []),
      ...unverified,
      countryIsoCode: undefined,
      staffRole: role.name,
      tenantRoleId: role.id,
      vorabelRoleId: role.vorabel_role_id,
      companyNursingAgency: partner.companyNursingAgency,
      homeSiteId: partner.homeSiteIds[0] ?? 0,
    }),
    virtualUser: invitedPartner(facts, partner.userName, AppConstants.enrollPartialSource),
    // Sites are added only if the partner has some and the clinic lists some. Otherwise the
    // condition yields false, and spreading false adds no keys.
    onceCreated: (reply) => ({
      ...asVirtualUser(reply),
      ...(partner.siteIds.length > 0 &&
        clinic.sites.length > 0 && {
          siteIds: partner.siteIds.join(','),
          sites: siteRecords(clinic, partner.siteIds),
          homeSite: siteRecords(clinic, partner.homeSiteIds),
        }),
    }),
  };
}

/** The delegatee is enrolled; the virtual user is the provider. */
export function delegateeInvitee(facts: PartnerFacts, delegation: DelegateeFacts): Invitee {
  const { partner, appName, clinic } = facts;
  const { role, delegatorId } = delegation;
  // The partner's country replaces the draft's own, so that the delegatee's number is treated as
  // it was in the staff check.
  const delegatee = { ...delegation.delegatee, countryIsoCode: partner.countryIsoCode };
  // The partner is weighed along with the delegatee only if they are invited too.
  const isFull = isFullInvitation(clinic, delegatee, ...(partner.sendInvitation ? [partner] : []));
  // Describes the provider with facts.role; the role taken from the delegation is the delegatee's
  // and goes into the enrolment record below.
  const delegator = {
    isDelegatee: noValue,
    staffId: delegatorId ?? '',
    firstName: partner.firstName,
    lastName: partner.lastName,
    countryCode: '',
    mobile: mobileOf(partner),
    email: partner.email,
    tenantRoleId: facts.role.id,
    vorabelRoleId: facts.role.vorabel_role_id,
    staffRole: facts.role.name,
    isVirtualStaff: partner.sendInvitation ? noValue : yesValue,
    // Apart from the delegatee's token, which is of the same second.
    token: `${clinic.now}10`,
    userType: AppConstants.delegatorUserType,
    vorabelInteractionChannnel: AppConstants.vorabelInteractionChannnel,
    companyNursingAgency: partner.companyNursingAgency,
  };
  return {
    currentInviteTab: 'partner',
    appName,
    registerUserData: enrolmentRecord(isFull, {
      ...userInfoOf(delegatee, AppConstants.delegateeUserType, clinic),
      ...delegationFields(partner, [delegator]),
      tenantRoleId: String(role.id),
      vorabelRoleId: String(role.vorabelRoleId),
      staffRole: role.displayName,
    }),
    virtualUser: invitedPartner(facts, partner.email, sourceOf(isFull)),
    onceCreated: asVirtualUser,
  };
}
