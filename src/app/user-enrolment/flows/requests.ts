// What the requests for all kinds of people share. The small differences between the kinds, in
// their own files, are what the servers expect.
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import type { UserSite } from '../../core/state/user-data';
import { findCountry } from '../../shared-ui/country/find-country';
import { nationalNumber } from '../../shared-ui/field/phone-digits';
import type {
  InviteTab,
  NotificationFlags,
  RegisterUserData,
  SiteRecord,
  UserInfo,
  VirtualUserReply,
  VirtualUserRequest,
} from '../enrolment.records';
import type { NotificationChoice, PersonDraft, Placement } from '../fields/person-draft';
import { idOfCreated } from './invitation';

export interface Clinic {
  /** The signed-in user's. */
  sites: readonly UserSite[];
  forcesPartial: boolean;
  hasAlternateContacts: boolean;
  /** The outside systems in which MRNs and staff ids hold. */
  patientSystemId: number;
  staffSystemId: number;
  registrationToken: string;
  /** The time of the submission, which is its token. */
  now: string;
}

const { notVerified } = AppConstants.emailMobileVerified;
export const unverified = { emailVerified: notVerified, mobileVerified: notVerified };

/** An invitation is full when everybody who gets it has both an e-mail address and a number. */
export function isFullInvitation(clinic: Clinic, ...people: PersonDraft[]): boolean {
  return (
    !clinic.forcesPartial &&
    people.every(({ email, mobile }) => isPresent(email) && isPresent(mobile))
  );
}

export function sourceOf(isFull: boolean): string {
  return isFull ? AppConstants.enrollFullSource : AppConstants.enrollPartialSource;
}

export function countryOf({ countryIsoCode }: Pick<PersonDraft, 'countryIsoCode'>) {
  const countryCode = findCountry(undefined, countryIsoCode)?.dialCode;
  return { countryCode: countryCode ?? AppConstants.defaultCountryId, countryIsoCode };
}

export function mobileOf(person: Pick<PersonDraft, 'mobile' | 'countryIsoCode'>): string {
  return nationalNumber(person.mobile, countryOf(person).countryCode);
}

/** With its dial code: the user name of whoever was invited by text message alone. */
export function phoneNumberOf(person: Pick<PersonDraft, 'mobile' | 'countryIsoCode'>): string {
  const mobile = mobileOf(person);
  return mobile && countryOf(person).countryCode + mobile;
}

export function notificationFlags(choice: NotificationChoice): NotificationFlags {
  return {
    enableSmsNotifications: Number(choice.enableSmsNotifications),
    enableEmailNotifications: Number(choice.enableEmailNotifications),
  };
}

export function siteRecords(clinic: Clinic, ids: readonly number[]): SiteRecord[] {
  return ids.flatMap((id) =>
    clinic.sites
      .filter((site) => Number(site.id) === id)
      .map(({ name }) => ({ siteId: String(id), siteName: name })),
  );
}

export function typedTags({ tags }: Placement, tagType: InviteTab) {
  return tags.map(({ tagId, tagName }) => ({ tagId, tagName, tagType }));
}

/** As the add page sends it; invitations name another `source`. */
export function virtualUserOf(
  person: PersonDraft & Placement,
  userType: InviteTab,
): VirtualUserRequest {
  return {
    email: person.email,
    firstname: person.firstName,
    lastname: person.lastName,
    dob: '',
    ...countryOf(person),
    cell: mobileOf(person),
    zipcode: '',
    mrn: '',
    externalSystemId: '',
    companyNursingAgency: '',
    tenantRoleId: '',
    source: AppConstants.addUserSource,
    userType,
    tags: person.tags.map(({ tagId }) => String(tagId)),
    siteIds: person.siteIds.join(','),
  };
}

export function userInfoOf(person: PersonDraft, userType: string, clinic: Clinic): UserInfo {
  return {
    firstName: person.firstName,
    lastName: person.lastName,
    birthDate: '',
    zipCode: '',
    MRNumber: '',
    externalSystemId: '',
    mobile: mobileOf(person),
    email: person.email,
    ...countryOf(person),
    ISOcountryCode: person.countryIsoCode,
    isCareGiver: AppConstants.noValue,
    userType,
    tenantRoleId: '',
    vorabelRoleId: AppConstants.vorabelRoleId,
    staffRole: '',
    token: clinic.now,
  };
}

/** Of everybody but delegated staff, whose form asks for no user name. */
export function loginOf({ userName }: PersonDraft) {
  return { userId: userName, vorabelInteractionChannnel: AppConstants.vorabelInteractionChannnel };
}

export function enrolmentRecord(isFull: boolean, userInfo: UserInfo): RegisterUserData {
  const { finalSubmissionTrue, finalSubmissionFalse } = AppConstants.finalsubmissionValue;
  const finalSubmission = isFull ? finalSubmissionTrue : finalSubmissionFalse;
  return { enrollApproved: '', finalSubmission, userInfo };
}

export function asVirtualUser(reply: VirtualUserReply): Partial<UserInfo> {
  return { isVirtualUser: AppConstants.yesValue, virtualUserId: idOfCreated(reply) };
}
