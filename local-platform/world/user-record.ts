import { AppConstants } from '../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../src/app/core/constants/config-keys';
import type { UserData } from '../../src/app/core/state/user-data';
import { hasAccount, phoneOf, type Person } from './people';
import { zoneName } from './time-zones';
import type { World } from './world';

/** What sign-in and session restore tell a client about its user. */
export function userRecord(world: World, person: Person, token: string): UserData {
  const { tenant } = world;
  const mySites = world.sites
    .filter(({ id }) => person.siteIds.includes(id))
    .map(({ id, name, registrationId }) => ({ id, name, registrationId }));
  const ownSite = world.sites.find(({ id }) => id === person.siteIds[0]);
  const partner = world.partners.find(({ id }) => id === person.partnerId);
  return {
    userId: person.id,
    username: person.username,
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
    profileImageUrl: '',
    profileImageThumbUrl: '',
    oooInfo: person.outOfOffice ?? null,
    notificationSoundName:
      person.notificationSound ?? AppConstants.defaultNotificationSound.toLowerCase(),
    savedUserSignature: person.savedSignature ?? '',
    useSavedSign: person.useSavedSign ?? false,
    nursing_agencies: partner?.isNursingAgency ? String(partner.id) : '',
    isAlternateContact: Boolean(person.contact),
    alternate_contact_patient: (person.patientIds ?? []).map((id) => ({
      userId: id,
      displayName: displayName(world.person(id)),
      firstName: world.person(id).firstName,
      lastName: world.person(id).lastName,
    })),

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
    defaultSitesFilter: null,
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

export function uuidOf({ id }: Person): string {
  return `00000000-0000-4000-8000-${String(id).padStart(12, '0')}`;
}

export function displayName({ firstName, lastName }: Person): string {
  return `${firstName} ${lastName}`;
}

/** Whether the clinic has switched something on. */
export function isOn(world: World, key: ConfigKeys): boolean {
  return world.tenant.config[key] === AppConstants.configTrue;
}
