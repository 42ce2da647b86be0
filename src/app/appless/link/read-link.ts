import { isBlank } from '../../core/helpers/blank';
import type { Flow, TokenFlow } from './flows';

export interface ApplessLinkParams {
  id?: string;
  token?: string;
  notificationMode?: string;
}

export interface TokenLink {
  kind: 'token';
  flow: TokenFlow;
  token: string;
  notificationMode?: string;
  isCampaignForm: boolean;
}

/** The server keeps this link's settings; it leads through the home login. */
export interface NotificationLink {
  kind: 'notification';
  flow: Flow;
  id: string;
}

export type Link = TokenLink | NotificationLink | { kind: 'broken'; flow: Flow };

export function readLink(flow: Flow, { id, token, notificationMode }: ApplessLinkParams): Link {
  if (!isBlank(id)) return { kind: 'notification', flow, id };
  const lacksMode = flow === 'message' && isBlank(notificationMode);
  if (isBlank(token) || lacksMode || flow === 'home' || flow === 'general') {
    return { kind: 'broken', flow };
  }
  const isCampaignForm = Number(decodeToken(token)?.isCampaign) === 1;
  return { kind: 'token', flow, token, notificationMode, isCampaignForm };
}

/** Whether a token is good is for the server to say, also when it can't be read here. */
function decodeToken(token: string): { isCampaign?: unknown } | null {
  try {
    const claims = token.split('.')[1].replaceAll('-', '+').replaceAll('_', '/');
    return JSON.parse(atob(claims)) as { isCampaign?: unknown } | null;
  } catch {
    return null;
  }
}
