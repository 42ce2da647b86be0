import { StartConstants } from '../../core/constants/start-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { getExpiringItem, setExpiringItem } from '../../core/storage/web-storage';
import type { CodeReply } from '../link/link-client';
import { digestOf } from '../link/link-digest';
import type { Link } from '../link/read-link';

// The last code that was sent for a link. Whoever reads it in the mail comes back by a reload or by
// the link, in this tab or in another one, and then has the right code in hand.

interface SentCode {
  link: string;
  sessionId: string;
  validUntil: number;
}

function nameOf(link: Link): string {
  return link.kind === 'broken' ? '' : digestOf(link.kind === 'token' ? link.token : link.id);
}

export function keepSentCode(link: Link, { sessionId = '', otpExpiryTime = 0 }: CodeReply): void {
  const ms = Number(otpExpiryTime) * 1000;
  const code: SentCode = { link: nameOf(link), sessionId, validUntil: Date.now() + ms };
  setExpiringItem(storageKeys.applessSentCode, code, ms / StartConstants.oneDayInMilliSeconds);
}

/** As the server's answer to its sending would be now. */
export function readSentCode(link: Link): CodeReply | undefined {
  const code = getExpiringItem<SentCode>(storageKeys.applessSentCode);
  if (!code || code.link !== nameOf(link)) return undefined;
  return {
    status: true,
    message: 'MESSAGES.CODE_WAS_SENT',
    sessionId: code.sessionId,
    otpExpiryTime: Math.round((code.validUntil - Date.now()) / 1000),
  };
}

export function forgetSentCode(): void {
  localStorage.removeItem(storageKeys.applessSentCode);
}
