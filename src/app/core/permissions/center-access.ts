import { StartConfigKeys } from '../constants/start-config-keys';

/** What a route's data says about who may enter. */
export interface CenterPermissions {
  /** The organisation's switch for this area. */
  only?: string;
  redirectTo?: string;
  restrictedTo?: {
    /** User groups that may not enter. */
    userTypes?: readonly number[];
    /** Limits the refusal to one value of the route parameter `type`. */
    restrictedType?: string;
  };
}

export interface Visitor {
  group: number;
  /** Signed in without a network, with offline forms on the phone. */
  hasOfflineForms: boolean;
}

export function mayEnterCenter(
  { only, restrictedTo }: CenterPermissions,
  visitor: Visitor,
  type: string | undefined,
  isEnabled: (key: string) => boolean,
): boolean {
  if (only === StartConfigKeys.enableFormCenter && visitor.hasOfflineForms) return true;
  const isRestricted =
    restrictedTo?.userTypes?.includes(visitor.group) &&
    (!restrictedTo.restrictedType || restrictedTo.restrictedType === type);
  return !isRestricted && (!only || isEnabled(only));
}
