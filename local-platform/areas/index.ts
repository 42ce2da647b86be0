import type { Area } from '../area';
import { accountRecovery } from './account-recovery';
import { activities } from './activities';
import { banners } from './banners';
import { captcha } from './captcha';
import { configuration } from './configuration';
import { counts } from './counts';
import { documentStore } from './document-store';
import { helpCenter } from './help-center';
import { identityProvider } from './identity-provider';
import { inbox } from './inbox';
import { maps } from './maps';
import { offlineDrafts } from './offline-drafts';
import { oktaSignIn } from './okta-sign-in';
import { oktaTokens } from './okta-tokens';
import { oneTimeCodes } from './one-time-codes';
import { outsideSignIn } from './outside-sign-in';
import { partnerSystem } from './partner-system';
import { presence } from './presence';
import { push } from './push';
import { session } from './session';
import { signIn } from './sign-in';
import { signatureRequests } from './signature-requests';
import { tags } from './tags';
import { usage } from './usage';
import { video } from './video';

/** All that the servers answer. A new area is a file beside these and a line here. */
export const areas: Area[] = [
  accountRecovery,
  activities,
  banners,
  captcha,
  configuration,
  counts,
  documentStore,
  helpCenter,
  identityProvider,
  inbox,
  maps,
  offlineDrafts,
  oktaSignIn,
  oktaTokens,
  oneTimeCodes,
  outsideSignIn,
  partnerSystem,
  presence,
  push,
  session,
  signIn,
  signatureRequests,
  tags,
  usage,
  video,
];
