import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';

/** By its groups the help centre picks the articles for a user; `named` are the organisation's own. */
export function helpCenterGroups(isWeb: boolean, userKind: string, named?: string): string[] {
  const { appType, platform, platformUser, userTypeKey } = AppConstants;
  return [
    ...new Set([
      platformUser,
      `${appType}:${isWeb ? platform.desktop : platform.mobile}`,
      `${userTypeKey}:${userKind}`,
      ...(isBlank(named) ? [] : named!.split(',')),
    ]),
  ];
}
