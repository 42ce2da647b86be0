import type { Area } from '../area';
import { accountRecovery } from './account-recovery';
import { activities } from './activities';
import { banners } from './banners';
import { captcha } from './captcha';
import { configuration } from './configuration';
import { counts } from './counts';
import { documentStore } from './document-store';
import { helpCenter } from './help-center';
import { inbox } from './inbox';
import { oneTimeCodes } from './one-time-codes';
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
  inbox,
  oneTimeCodes,
  presence,
  push,
  session,
  signIn,
  signatureRequests,
  tags,
  usage,
  video,
];
