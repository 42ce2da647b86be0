/*
 * Builds the data for checking, adding and inviting a patient or a patient's contact; nothing is
 * sent from here. The functions take their input from PatientFacts and ContactFacts, which are
 * gathered once per Submit, and share no state. The virtual patient is the common core: it is the
 * whole request of an add, and both invitations extend it. Each invitation also holds an
 * onceCreated function, for the values that depend on the reply to the creation.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { formatCalendarDay } from '../../core/helpers/dates';
import { isSameRecord } from '../../core/helpers/objects';
import type { SignInName } from '../../core/people/sign-in-name';
import type { ContactFields, UserInfo, VirtualUserRequest, WireId } from '../enrolment.records';
import type { AddChecks } from '../flows/add-flow';
import { Invitee, idOfCreated, nameWithBirth, savingQuestion } from '../flows/invitation';
import {
  Clinic,
  asVirtualUser,
  countryOf,
  enrolmentRecord,
  isFullInvitation,
  loginOf,
  mobileOf,
  notificationFlags,
  siteRecords,
  typedTags,
  userInfoOf,
  virtualUserOf,
} from '../flows/requests';
import { byBirthDate } from '../flows/same-person';
import type { ContactDraft, PatientDraft } from './patient-drafts';

const { dateFormat, enrollPartialSource, yesValue } = AppConstants;

/** The patient at the moment of Submit. */
export interface PatientFacts {
  /**
   * Its siteIds are those of the form alone and can be empty while the siteIds below are not.
   */
  patient: PatientDraft;
  /** As the server holds them. */
  before?: PatientDraft;
  /** Of a patient with an account. */
  account?: SignInName;
  /** Empty for a new patient. */
  virtualPatientId: WireId;
  /** The form's site; without one, that of the search if it had just one. */
  siteIds: number[];
  appName: string;
  clinic: Clinic;
}

/**
 * The ids tell the cases apart: neither contactId nor alternateContactId for a new contact,
 * contactId for a listed one, alternateContactId for an enrolled one.
 */
export interface ContactFacts {
  contact: ContactDraft;
  patientUid?: WireId;
  /** Of the handed-over patient. */
  patientUserName?: string;
  /** Of a contact who is listed already. */
  contactId?: WireId;
  /** Of an enrolled contact, who is linked instead of invited. */
  alternateContactId?: WireId;
}

/**
 * For a new patient, before falls back to the patient, so the comparison below finds no change;
 * the missing virtualPatientId is then what keeps the person check.
 */
export function patientChecks({
  patient,
  before = patient,
  account,
  virtualPatientId,
  appName,
  clinic,
}: PatientFacts): AddChecks {
  // The person check is left out only for a known patient for whom byBirthDate gives the same as
  // before. A known patient with a change there is checked again, and so is every new one.
  const keepsIdentity = isSameRecord(byBirthDate(patient), byBirthDate(before));
  const params = { site: appName, name: nameWithBirth(patient, patient.dob) };
  // Goes into both checks. For a new patient userId is empty, and siteIds are the form's own,
  // without the site of the search.
  const scope = { userId: virtualPatientId, siteIds: patient.siteIds.join(',') };
  return {
    idCheck: {
      operation: AppConstants.operationCheck,
      esiOperation: isPresent(patient.mrnForPatient),
      MRNumber: patient.mrnForPatient.trim(),
      externalSystemId: clinic.patientSystemId,
      ...scope,
    },
    personCheck:
      virtualPatientId && keepsIdentity
        ? undefined
        : { ...byBirthDate(patient), operation: AppConstants.operationPatientCheck, ...scope },
    question: virtualPatientId
      ? savingQuestion(params, [before.email, patient.email], account)
      : { key: 'MESSAGES.ADD_USER_TO_VORABEL', params },
  };
}

/**
 * Serves the add as well as both invitations, so a field changed here changes all three requests.
 */
export function virtualPatient({
  patient,
  virtualPatientId,
  clinic,
}: PatientFacts): VirtualUserRequest {
  // The general fields are spread first, so the patient's own values below win where names
  // coincide. An empty virtualPatientId stands for a new patient.
  return {
    ...virtualUserOf(patient, 'patient'),
    dob: patient.dob,
    zipcode: patient.zipCode,
    mrn: patient.mrnForPatient.trim(),
    externalSystemId: clinic.patientSystemId,
    virtualPatientId,
    ...notificationFlags(patient),
  };
}

/**
 * Holds two views of one patient: registerUserData for the account and virtualUser for the record
 * without one. The birth date is formatted in the first, while the second keeps the form's value.
 */
export function patientInvitee(facts: PatientFacts): Invitee {
  const { patient, clinic, appName } = facts;
  return {
    currentInviteTab: 'patient',
    appName,
    prefill: patient.showPrefilled,
    registerUserData: enrolmentRecord(isFullInvitation(clinic, patient), {
      ...userInfoOf(patient, 'patient', clinic),
      ...loginOf(patient),
      middleName: '',
      sex: '',
      birthDate: formatCalendarDay(patient.dob, dateFormat.MMMDYYYY),
      zipCode: patient.zipCode,
      MRNumber: patient.mrnForPatient.trim(),
      externalSystemId: clinic.patientSystemId,
      tags: typedTags(patient, 'patient'),
    }),
    virtualUser: {
      ...virtualPatient(facts),
      source: enrollPartialSource,
      vorabelRoleId: AppConstants.vorabelRoleId,
      userId: patient.userName,
    },
    // Sites are added only where the clinic has any, and from facts.siteIds, so the single site of
    // a search counts here too.
    onceCreated: (reply) => ({
      ...asVirtualUser(reply),
      ...(clinic.sites.length > 0 && { sites: siteRecords(clinic, facts.siteIds) }),
    }),
  };
}

/**
 * Shared shape of a contact in requests: contactAlternateContactId is sent as ESIValue, and the
 * number goes through mobileOf, not as it was typed.
 */
export function contactFields(contact: ContactDraft): ContactFields {
  const { firstName, lastName, email, relation, contactAlternateContactId: ESIValue } = contact;
  const reach = { email, mobile: mobileOf(contact), ...countryOf(contact) };
  return { firstName, lastName, relation, ESIValue, ...reach };
}

/** The virtual user of a contact's invitation is the patient, who brings a new contact along. */
export function contactInvitee(facts: PatientFacts, contactFacts: ContactFacts): Invitee {
  const { patient, clinic, appName } = facts;
  const { contact, contactId, patientUid, patientUserName, alternateContactId } = contactFacts;
  // An enrolled contact is only linked, so the patient must not bring them along as a new one; a
  // clinic without alternate contacts never sends such a list.
  const bringsContact = clinic.hasAlternateContacts && !alternateContactId;
  const birthDate = formatCalendarDay(patient.dob, dateFormat.MMMDYYYY);
  // A function because the patient's id may not exist yet: it is called now with patientUid, which
  // can be undefined, and again in onceCreated with the id from the reply.
  const patientsWith = (patientId?: WireId) => [
    {
      patientId,
      firstName: patient.firstName,
      lastName: patient.lastName,
      email: patientUserName ?? '',
      tags: typedTags(patient, 'patient'),
      dateofBirth: birthDate,
      MRNumber: patient.mrnForPatient.trim(),
      externalSystemId: clinic.patientSystemId,
    },
  ];
  // Decides how the contact is registered: as an alternate contact with relation and id, or, where
  // the clinic has none of these, just as a caregiver.
  const ofWorkflow: Partial<UserInfo> = clinic.hasAlternateContacts
    ? {
        userType: AppConstants.userAlternateContact,
        MRNumber: contact.contactAlternateContactId,
        isRelative: yesValue,
        relation: contact.relation,
        virtualUserId: alternateContactId,
      }
    : { isCareGiver: yesValue };
  // The three phone fields are taken out so that they can be put back below only for a clinic
  // without alternate contacts. For a new patient there, cell is still sent empty.
  const { countryCode, countryIsoCode, cell, ...request } = virtualPatient(facts);
  // The flags are those of the contact; the patient's own travel in request.
  const newContact = { ...contactFields(contact), ...notificationFlags(contact) };

  return {
    currentInviteTab: 'patient',
    appName,
    caregiverSignup: true,
    prefill: patient.showPrefilled,
    realUser: !!alternateContactId,
    registerUserData: enrolmentRecord(isFullInvitation(clinic, contact), {
      ...userInfoOf(contact, AppConstants.userCaregiver, clinic),
      ...loginOf(contact),
      middleName: '',
      sex: '',
      patients: patientsWith(patientUid),
      siteIds: patient.siteIds.join(','),
      sites: siteRecords(clinic, patient.siteIds),
      ...ofWorkflow,
    }),
    virtualUser: {
      ...request,
      // What was typed for a new patient before the sign-up switch hid it is not sent.
      ...(!clinic.hasAlternateContacts && {
        countryCode,
        countryIsoCode,
        cell: facts.virtualPatientId ? cell : '',
      }),
      email: patientUserName,
      dob: birthDate,
      source: enrollPartialSource,
      siteIds: facts.siteIds.join(','),
      alternateContacts: bringsContact
        ? [{ ...newContact, status: 1, userId: contact.userName, contactId }]
        : '',
    },
    // A patientUid that was known beforehand wins over the id in the reply.
    onceCreated: (reply) => {
      // Just one contact is sent along, so the first in the reply is the one. If there is none,
      // the spread below adds nothing and the contact is not marked as a virtual user.
      const created = bringsContact ? reply.alternateContacts?.[0] : undefined;
      return {
        patients: patientsWith(patientUid ?? idOfCreated(reply)),
        ...(created && {
          isVirtualUser: yesValue,
          virtualUserId: created.contactId,
          sites: siteRecords(clinic, facts.siteIds),
        }),
      };
    },
  };
}
