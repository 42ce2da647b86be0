import { parseJson } from '../helpers/json';
import { UserData } from '../state/user-data';

/** What the server sends when the tenant's settings or the user's privileges have changed. */
export interface ConfigUpdate {
  configurationType?: string;
  tenantData?: { configuration_key: string; configuration_value: string | null }[];
  /** JSON text of an object. */
  siteConfigs?: string;
  privilageData?: string[];
}

/** The user's record after the update. Only settings that the record already holds are taken over. */
export function applyConfigUpdate(user: UserData, update: ConfigUpdate): UserData {
  if (update.configurationType === 'updatePrivilage') {
    return update.privilageData ? { ...user, privileges: update.privilageData } : user;
  }
  if (update.configurationType !== 'updateTenant') return user;
  const changed = (update.tenantData ?? [])
    .filter(({ configuration_key: key }) => Object.hasOwn(user.config ?? {}, key))
    .map(({ configuration_key: key, configuration_value: value }) => [key, value] as const);
  return {
    ...user,
    config: { ...user.config, ...Object.fromEntries(changed) },
    siteConfigs: { ...user.siteConfigs, ...readSiteConfigs(update.siteConfigs) },
  };
}

function readSiteConfigs(text: string | undefined): Record<string, string> {
  if (!text) return {};
  const siteConfigs = parseJson<Record<string, string> | null>(text);
  if (siteConfigs === false) console.error('Site settings could not be read:', text);
  return siteConfigs && typeof siteConfigs === 'object' ? siteConfigs : {};
}
