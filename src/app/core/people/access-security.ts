import { QueryParams } from '../http/http-request-options';
import { UserData } from '../state/user-data';

/** What searches for people carry when the organisation limits whom this user may see. */
export function accessSecurityFields(user: UserData | null | undefined): QueryParams {
  if (!user?.accessSecurityEnabled) return {};
  return {
    accessSecurityEnabled: user.accessSecurityEnabled,
    accessSecurityEsiValue: user.accessSecurityEsiValue,
    accessSecurityIdentifierType: user.accessSecurityIdentifierType,
    accessSecurityType: user.accessSecurityType,
  };
}
