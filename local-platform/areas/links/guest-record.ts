import type { UserData } from '../../../src/app/core/state/user-data';
import { hasAccount, phoneOf, type Person } from '../../world/people';
import { userRecord } from '../../world/user-record';
import type { World } from '../../world/world';

/** What the pages behind a link show or pass on. */
const shown = [
  'userId',
  'username',
  'displayName',
  'firstName',
  'secondName',
  'group',
  'roleId',
  'roleName',
  'avatar',
  'profileImageUrl',
  'profileImageThumbUrl',
  'tenantId',
  'crossTenantId',
  'organizationMasterId',
  'tenantName',
  'tenantKey',
  'config',
  'siteConfigs',
  'mySites',
  'mySiteinfo',
  'siteid',
  'privileges',
  'authenticationToken',
] as const;

/**
 * The user as a link tells them to whoever holds it: without birth date, address, signature and
 * relatives, by which its holder could pass for them somewhere else.
 */
export function guestRecord(world: World, person: Person, token: string): UserData {
  const whole = userRecord(world, person, token);
  return {
    ...(Object.fromEntries(shown.map((name) => [name, whole[name]])) as unknown as UserData),
    isVirtual: !hasAccount(person),
  };
}

/** Enough of a number to recognise one's own. */
export function maskedPhone(person: Person): Pick<UserData, 'countryCode' | 'mobile'> {
  const { countryCode, mobile } = phoneOf(person);
  return { countryCode, mobile: mobile.replace(/\d(?=\d\d)/g, '*') };
}
