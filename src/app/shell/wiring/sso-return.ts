import { StartConstants } from '../../core/constants/start-constants';
import { decodeOrKeep } from '../../core/helpers/decode-percent';
import { SsoReturn } from '../../core/state/shared-events';

/** What a sign-in elsewhere brought back in the address that opened the app; empty for any other. */
export function readSsoReturn(url: string): Partial<SsoReturn> {
  if (url.includes('id_token')) {
    const token = StartConstants.checkToken.exec(url)?.[1] ?? '';
    return { code: token.replaceAll('-', '+').replaceAll('_', '/'), scheme: '', url };
  }
  if (url.includes('code')) {
    const code = decodeOrKeep(StartConstants.checkCode.exec(url)?.[1] ?? '');
    return { code, scheme: url.split('/?code')[0].split('?code')[0], url };
  }
  if (url.includes('email')) {
    return { code: '', scheme: '', url, email: decodeOrKeep(url.split('email=')[1] ?? '') };
  }
  return {};
}
