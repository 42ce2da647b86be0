import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import type { UserData } from '../../../src/app/core/state/user-data';
import { hasAccount, phoneOf, type Person } from '../../world/people';
import { userRecord } from '../../world/user-record';
import type { World } from '../../world/world';

/** What the check needs to know of whom it waits for. */
const asked = [
  'userId',
  'group',
  'roleId',
  'roleName',
  'tenantId',
  'tenantName',
  'tenantKey',
  'config',
  'siteConfigs',
  'privileges',
  'authenticationToken',
] as const;

/** What the pages behind a link show or pass on. */
const shown = [
  ...asked,
  'displayName',
  'firstName',
  'secondName',
  'avatar',
  'profileImageUrl',
  'profileImageThumbUrl',
  'crossTenantId',
  'organizationMasterId',
  'mySites',
  'mySiteinfo',
  'siteid',
] as const;

function partOf(whole: UserData, names: readonly (keyof UserData)[]): UserData {
  return Object.fromEntries(names.map((name) => [name, whole[name]])) as unknown as UserData;
}

/** Enough of an address, number or user name to recognise one's own. */
export function masked(text: string): string {
  return text.includes('@') ? text.replace(/(?<=^.).*(?=@)/, '***') : text.replace(/.(?=..)/g, '*');
}

/** Devices remember by it who has passed the check there, so that it stays the same after that. */
const maskedName = ({ username }: Person) => masked(username);

/** The user as a link tells them to whoever holds it and may be anybody: without their name. */
export function strangerRecord(world: World, person: Person, token: string): UserData {
  return {
    ...partOf(userRecord(world, person, token), asked),
    username: maskedName(person),
    displayName: '',
    isVirtual: !hasAccount(person),
  };
}

/**
 * The user of a session that is for one item, with an account or without: no birth date, address,
 * signature and relatives, by which somebody could pass for them, and no home page to go back to.
 */
export function guestRecord(world: World, person: Person, token: string): UserData {
  const whole = userRecord(world, person, token);
  const withoutAccount = {
    [ConfigKeys.enableApplessHome]: '0',
    [ConfigKeys.enableSaveSignatureToProfile]: '0',
  };
  return {
    ...partOf(whole, shown),
    config: { ...whole.config, ...withoutAccount },
    siteConfigs: { ...whole.siteConfigs, ...withoutAccount },
    username: maskedName(person),
    isVirtual: true,
  };
}

export function maskedPhone(person: Person): Pick<UserData, 'countryCode' | 'mobile'> {
  const { countryCode, mobile } = phoneOf(person);
  return { countryCode, mobile: masked(mobile) };
}
