/*
 * Turns a person of the world into the user data that a client receives. The main function gathers
 * sites, settings and account state, and merges in two further groups of fields: the profile with
 * its pictures, and the people whom the user looks after or is looked after by. Nothing is stored,
 * so each call reflects the world as it is then. The small helpers for ids, names and switches can
 * be used on their own.
 */
import { AppConstants } from '../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import type { UserData } from '../../src/app/core/state/user-data';
import { emailOf } from './mailbox';
import { actsFor, contactsOf, hasAccount, phoneOf, relationTo, type Person } from './people';
import { pictureUrls } from './pictures';
import { zoneName } from './time-zones';
import type { World } from './world';

/** What sign-in and session restore tell a client about its user. */
export function userRecord(world: World, person: Person, token: string): UserData {
  const { tenant } = world;
  // Keeps the order of the world's sites, not that of the person's ids. The first one left also
  // becomes `mySiteinfo` and `siteid`, which are undefined for somebody without sites.
  const mySites = world.sites
    .filter(({ id }) => person.siteIds.includes(id))
    .map(({ id, name, registrationId }) => ({ id, name, registrationId }));
  // Picked from the person's own sites, so a default id outside them drops out. If none is left,
  // the client gets null instead of an empty list.
  const defaultSites = mySites.filter(({ id }) => person.defaultSiteIds?.includes(id));
  // Its settings go over the clinic's in `siteConfigs`: first the clinic's, then this site's time
  // zone, then its own config, where the later one wins. Without a site only the clinic's remain.
  const ownSite = world.sites.find(({ id }) => id === person.siteIds[0]);
  const partner = world.partners.find(({ id }) => id === person.partnerId);
  return {
    userId: person.id,
    // Clients show and change this as the address.
    username: emailOf(person) || person.username,
    userName: person.username,
    alternate_username: person.username,
    displayName: displayName(person),
    firstName: person.firstName,
    secondName: person.lastName,
    ...phoneOf(person),
    userUuid: uuidOf(person),
    isVirtual: !hasAccount(person),
    group: String(person.group),
    roleId: person.roleId,
    roleName: person.roleName,
    ...profileFields(world, person),
    oooInfo: person.outOfOffice ?? null,
    notificationSoundName:
      person.notificationSound ?? AppConstants.defaultNotificationSound.toLowerCase(),
    savedUserSignature: person.savedSignature ?? '',
    useSavedSign: person.useSavedSign ?? false,
    nursing_agencies: partner?.isNursingAgency ? String(partner.id) : '',
    isAlternateContact: Boolean(person.contact),
    ...relatives(world, person),

    tenantId: tenant.id,
    crossTenantId: tenant.id,
    crossTenantsDetails: [tenant, ...world.linkedBranches].map(({ id, name }) => ({ id, name })),
    organizationMasterId: tenant.id,
    tenantName: tenant.name,
    tenantKey: tenant.key,
    config: tenant.config,
    // Whole, because clients don't look at the clinic's settings for what a site lacks.
    siteConfigs: {
      ...tenant.config,
      ...(ownSite && {
        [ConfigKeys.timezoneName]: ownSite.timeZone,
        [ConfigKeys.timezoneNameValue]: zoneName(ownSite.timeZone),
        ...ownSite.config,
      }),
    },
    mySites,
    mySiteinfo: mySites[0],
    siteid: mySites[0]?.id,
    enabledCrosssites:
      person.group === AppConstants.patientGroupId
        ? []
        : world.sites.map(({ id, name }) => ({ id, name })),
    defaultSitesFilter: defaultSites.length > 0 ? defaultSites : null,
    userVisitDefaultView: person.visitCalendar?.view ?? '',
    userVisitDefaultTimezone: person.visitCalendar?.timeZone ?? '',

    authenticationToken: token,
    privileges: person.privileges,
    status: person.mustChangePassword ? AppConstants.userFirsrtLoginStatus : 0,
    first_login: person.isFirstLogin ?? false,
    registration_type: person.registrationType ?? '',
    referral_code: person.referralCode ?? '',
  };
}

function profileFields(world: World, person: Person) {
  // The empty default is only for the answer. `pictureUrls` gets the person itself, because it
  // falls back to the standard picture for a missing avatar but not for an empty name.
  const { avatar = '', optedOutOf = [] } = person;
  // People are stored with what they opted out of, while clients ask what is enabled, so the sense
  // turns round: ['sms'] gives '0' for text messages and '1' for e-mail.
  return {
    avatar,
    ...pictureUrls(world, person),
    countryIsoCode: person.countryIsoCode,
    languages: person.languages,
    dob: person.dateOfBirth,
    zip: person.zip,
    enable_email_notifications: optedOutOf.includes('email') ? '0' : '1',
    enable_sms_notifications: optedOutOf.includes('sms') ? '0' : '1',
    enable_auto_hide_web_notifications: person.autoHidesNotifications ? '1' : '0',
  };
}

/** The patients whom a person looks after, in the spelling of both workflows, and their contacts. */
function relatives(world: World, person: Person) {
  // `world.person` throws for an unknown id, so one wrong entry in `patientIds` fails the whole
  // record instead of being skipped.
  const patients = (person.patientIds ?? [])
    .map((id) => world.person(id))
    .filter((patient) => actsFor(person, patient));
  // The parameter hides the outer `person`, so these are the details of whoever is passed in: a
  // patient or a contact.
  const details = (person: Person, relation?: string) => ({
    firstName: person.firstName,
    lastName: person.lastName,
    email: emailOf(person),
    mobile: person.mobile,
    relation,
  });
  // The shared base of both lists below, which add the same values under their own spellings.
  const lookedAfter = patients.map((patient) => ({
    patientId: patient.id,
    displayname: displayName(patient),
    dob: patient.dateOfBirth,
    ...details(patient, relationTo(person, patient)),
  }));
  // Undefined when nobody is looked after; the three `caregiver_` fields are then left out
  // altogether, while the lists are still sent, empty.
  const [first] = lookedAfter;
  return {
    // In spite of their names, these three are the patient's.
    ...(first && {
      caregiver_userid: String(first.patientId),
      caregiver_displayname: first.displayname,
      caregiver_dob: first.dob,
    }),
    alternate_contact_patient: lookedAfter.map((patient) => ({
      ...patient,
      userId: patient.patientId,
      displayName: patient.displayname,
    })),
    associated_user: lookedAfter.map((patient) => ({
      ...patient,
      userid: patient.patientId,
      firstname: patient.firstName,
      lastname: patient.lastName,
      username: patient.email,
    })),
    alternate_contacts: contactsOf(world.people, person)
      .filter((one) => actsFor(one, person))
      .map((one) => details(one, relationTo(one, person))),
  };
}

/**
 * The same id gives the same value each time: 34 ends in 000000000034. Ids of up to 12 digits keep
 * the usual length.
 */
export function uuidOf({ id }: Person): string {
  return `00000000-0000-4000-8000-${String(id).padStart(12, '0')}`;
}

export function displayName({ ownDisplayName, firstName, lastName }: Person): string {
  // An empty own name counts as none, which `??` would not do.
  return ownDisplayName || `${firstName} ${lastName}`;
}

/** Whether the clinic has switched something on. */
export function isOn(world: World, key: ConfigKeys): boolean {
  // Looks at the clinic's settings alone, not at what a site puts in their place. A key that was
  // never set counts as off.
  return world.tenant.config[key] === AppConstants.configTrue;
}
