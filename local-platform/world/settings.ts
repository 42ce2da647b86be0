import { AppConstants } from '../../src/app/core/constants/app-constants';
import type { ConfigKeys } from '../../src/app/core/constants/config-keys';
import type { Privileges } from '../../src/app/core/constants/privileges';
import { demoAccounts } from './people';
import type { World } from './world';

/** For seeds, and for tests before they open the app: nobody who is signed in hears of it. */
export function switchOn({ tenant }: World, ...keys: ConfigKeys[]): void {
  keys.forEach((key) => (tenant.config[key] = AppConstants.configTrue));
}

export function switchOff({ tenant }: World, ...keys: ConfigKeys[]): void {
  keys.forEach((key) => (tenant.config[key] = AppConstants.configFalse));
}

/** Gives privileges to all staff, or to a demo account and everybody who has its role. */
export function grant(
  world: World,
  whom: 'staff' | keyof typeof demoAccounts,
  ...privileges: Privileges[]
): void {
  const role = whom === 'staff' ? undefined : world.person(demoAccounts[whom]).roleName;
  for (const person of world.people) {
    if (role ? person.roleName === role : person.group === AppConstants.staffGroupId) {
      person.privileges = [...new Set([...person.privileges, ...privileges])];
    }
  }
}
