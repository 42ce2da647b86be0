import { environment } from '../../../environments/environment';
import { ServerPaths } from '../../core/constants/server-paths';
import { decodeOrKeep } from '../../core/helpers/decode-percent';
import { isOwnServer } from '../../core/http/url-kinds';

/** The pictures of file kinds, which need no token. */
const iconFolder = 'webapp/www/img/';

export function withParameter(url: string, name: string, value: string): string {
  const [, base, fragment] = /^([^#]*)(.*)$/s.exec(url)!;
  return `${base}${base.includes('?') ? '&' : '?'}${name}=${encodeURIComponent(value)}${fragment}`;
}

/** A picture can't send a header. Anybody may write a URL into a message, so only our servers get it. */
export function withToken(url: string, token: string | undefined): string {
  const needsToken = isOwnServer(url) && !url.includes(iconFolder) && !/[?&]auth=/.test(url);
  return token && url && needsToken ? withParameter(url, 'auth', token) : url;
}

/** Download controls hold their URL encoded as a whole, file tags hold it plainly. */
export function storedUrl(value: string): string {
  const url = value.includes('/') ? value : decodeOrKeep(value);
  // Old clients wrote the start of a link in front of it.
  return url.replace('<a href="', '');
}

/** The URL of a signature, which comes as a path from the server and as a URL from other members. */
export function fullImageUrl(path: string): string {
  const prefix = environment.apiServer + ServerPaths.writableFilePath;
  return path.startsWith(prefix) ? path : prefix + path;
}
