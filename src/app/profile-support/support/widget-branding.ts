/*
 * Works out the look, the sender and the recipients of the support mail from the settings of a
 * tenant and its site. widgetBrandingValues settles once which of the two each value comes from,
 * and recipientsOf then turns the address setting into a list, with the deployment's support
 * address as the last resort. Missing settings become empty texts, so callers need no check for
 * undefined.
 */
import { AppIdentity } from '../../core/config/app-identity';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isBlank } from '../../core/helpers/blank';
import type { UserData } from '../../core/state/user-data';
import type { Environment } from '../../../environments/environment-record';
import { feedbackConstants } from './feedback-constants';

/** How an organisation has made the support mail its own. */
export interface WidgetBranding {
  enableSupportWidgetBranding: boolean;
  supportWidgetEmailLogo: string;
  SMTPDomain: string;
  supportWidgetColorCode: string;
  supportWidgetFromEmail: string;
  /** Addresses with ";" between them. */
  recipientEmailForSupportWidget: string;
}

export function widgetBrandingValues(
  user: Pick<UserData, 'config' | 'siteConfigs'>,
): WidgetBranding {
  const ofTenant = (key: ConfigKeys) => user.config[key] ?? '';
  const isOn = (settings: UserData['siteConfigs']) =>
    settings?.[ConfigKeys.enableSupportWidgetBranding] === AppConstants.configTrue;
  const isSiteBranded = isOn(user.siteConfigs);
  // Gives an empty text for each key while the site isn't branded, even if the site has a value.
  const ofSite = (key: ConfigKeys) => (isSiteBranded && user.siteConfigs?.[key]) || '';
  // A branded site replaces the tenant altogether for these keys: if it sets no color, the result
  // is empty and not the tenant's color.
  const ofOwner = isSiteBranded ? ofSite : ofTenant;

  // Below, '112233' becomes '#112233' and '#445566' stays. An empty color gets no '#', so that the
  // mail falls back to its usual one.
  const color = ofOwner(ConfigKeys.supportWidgetColorCode).trim();
  // Unlike the color, blank recipients of a branded site do fall back to the tenant's.
  const recipients = ofSite(ConfigKeys.recipientEmailForSupportWidget);
  return {
    enableSupportWidgetBranding: isOn(user.config),
    supportWidgetEmailLogo: ofSite(ConfigKeys.supportWidgetEmailLogo),
    SMTPDomain: ofOwner(ConfigKeys.SMTPDomain),
    supportWidgetColorCode: !color || color.includes('#') ? color : `#${color}`,
    supportWidgetFromEmail: isOn(user.config) ? ofTenant(ConfigKeys.supportWidgetFromEmail) : '',
    recipientEmailForSupportWidget: isBlank(recipients)
      ? ofTenant(ConfigKeys.recipientEmailForSupportWidget)
      : recipients,
  };
}

export interface Recipient {
  email: string;
  name: string;
}

export function recipientsOf(
  branding: WidgetBranding,
  tenantName: string,
  deployment: Pick<Environment, 'name' | 'supportMail' | 'supportMailTest'>,
): Recipient[] {
  const owner = branding.enableSupportWidgetBranding ? tenantName : AppIdentity.name;
  const own = branding.recipientEmailForSupportWidget;
  const usual =
    deployment.name === AppConstants.production
      ? deployment.supportMail
      : deployment.supportMailTest;
  // Only a blank setting brings in the usual address. ' ; ' isn't blank, and as its parts are
  // dropped the list is empty, which callers must expect.
  return (isBlank(own) ? usual : own)
    .split(';')
    .map((email) => ({ email: email.trim(), name: `${owner} ${feedbackConstants.support}` }))
    .filter(({ email }) => email);
}
