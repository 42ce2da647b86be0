import { isBlank } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import { splitList } from '../../core/helpers/lists';
import { validateEmail } from '../../core/helpers/validate-email';
import type { UserSite } from '../../core/state/user-data';
import type { AlternateContact, PatientNewInfo, PatientRecord } from '../../patients';
import {
  NotificationChoice,
  PersonDraft,
  Placement,
  emptyPerson,
  isoCodeOf,
} from '../fields/person-draft';
import { Missing, isUnreachable, missingName, missingSite } from '../fields/required-fields';

export interface PatientDraft extends PersonDraft, Placement, NotificationChoice {
  /** MM/DD/YYYY, or empty. */
  dob: string;
  zipCode: string;
  mrnForPatient: string;
  isCaregiverSignup: boolean;
  showPrefilled: boolean;
}

export interface ContactDraft extends PersonDraft, NotificationChoice {
  relation: string;
  /** The contact's id in the clinic's other systems. */
  contactAlternateContactId: string;
}

/** What the details page or the contact list hands over; `type` says what is to be done. */
export type HandedPatient = PatientRecord | PatientNewInfo;

/** The patient as the server holds them. */
export interface StoredPatient {
  id: number;
  firstName?: string | null;
  lastName?: string | null;
  dateOfBirth?: string | null;
  mobile?: string | null;
  zip?: string | null;
  patientIdentity?: { IdentityValue?: string | null } | null;
  /** Joined by commas. */
  siteId?: number | string | null;
  /** Only says that there is one. */
  password?: unknown;
  enableSmsNotifications?: unknown;
  enableEmailNotifications?: unknown;
}

const isOnUnlessOff = (flag: unknown) => isBlank(flag) || Number(flag) !== 0;

function idsIn(list: number | string | null | undefined): number[] {
  return splitList(list).map(Number).filter(Boolean);
}

/**
 * Nobody takes a patient off a site that the form doesn't offer, so those stay. Nor does it place
 * the next patient there, who is typed over them.
 */
export function withUnseenSites<Draft extends Pick<PatientDraft, 'siteIds'>>(
  draft: Draft,
  stored: StoredPatient | undefined,
  offered: readonly UserSite[],
): Draft {
  const isOffered = (id: number) => offered.some((site) => Number(site.id) === id);
  const unseen = idsIn(stored?.siteId).filter((id) => !isOffered(id));
  return { ...draft, siteIds: [...new Set([...draft.siteIds.filter(isOffered), ...unseen])] };
}

export function patientDraftOf(
  record: Partial<PatientRecord & Pick<PatientNewInfo, 'countryCode'>> = {},
): PatientDraft {
  const email = validateEmail(record.username) ? (record.username ?? '') : '';
  return {
    ...emptyPerson,
    firstName: record.firstname ?? '',
    lastName: record.lastname ?? '',
    dob: formatCalendarDay(record.dob),
    countryIsoCode: isoCodeOf(record.country_code ?? record.countryCode, record.countryIsoCode),
    mobile: record.mobile ?? '',
    email,
    userName: email,
    zipCode: record.zip ?? '',
    mrnForPatient: record.mrn ?? '',
    siteIds: [],
    // Their names come later or never; a save must keep them either way.
    tags: idsIn(record.userTags).map((tagId) => ({ tagId, tagName: '' })),
    enableSmsNotifications: true,
    enableEmailNotifications: true,
    isCaregiverSignup: false,
    showPrefilled: false,
  };
}

/** A save replaces all that it sends, so what the form hides or locks has to be the server's. */
export function withStored(
  draft: PatientDraft,
  stored: StoredPatient,
  isLocked: boolean,
): PatientDraft {
  return {
    ...draft,
    siteIds: idsIn(stored.siteId),
    mrnForPatient: stored.patientIdentity?.IdentityValue ?? draft.mrnForPatient,
    enableSmsNotifications: isOnUnlessOff(stored.enableSmsNotifications),
    enableEmailNotifications: isOnUnlessOff(stored.enableEmailNotifications),
    ...(isLocked && {
      firstName: stored.firstName ?? draft.firstName,
      lastName: stored.lastName ?? draft.lastName,
      dob: formatCalendarDay(stored.dateOfBirth),
      mobile: stored.mobile ?? '',
      zipCode: stored.zip ?? '',
    }),
  };
}

export function contactDraftOf(contact: Partial<AlternateContact> = {}): ContactDraft {
  const [email, userName] = [contact.email ?? '', contact.alternateUsername ?? ''];
  return {
    firstName: contact.firstName ?? '',
    lastName: contact.lastName ?? '',
    countryIsoCode: isoCodeOf(contact.countryCode, contact.countryIsoCode),
    mobile: contact.mobile ?? '',
    email,
    userName,
    isUserameSameAsEmail: email === userName,
    relation: contact.relation ?? '',
    contactAlternateContactId: contact.ESIValue ?? '',
    enableSmsNotifications: isOnUnlessOff(contact.enable_sms_notifications),
    enableEmailNotifications: isOnUnlessOff(contact.enable_email_notifications),
  };
}

export function missingOfPatient(
  patient: PatientDraft,
  needs: Record<'site' | 'contact' | 'mrn', boolean>,
): Missing {
  return {
    ...missingSite(patient, needs.site),
    ...missingName(patient),
    dob: isBlank(patient.dob),
    contact: needs.contact && isUnreachable(patient),
    mrnForPatients: needs.mrn && isBlank(patient.mrnForPatient),
  };
}
