// For tests of what links open.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import type { ServerName } from '../../server/servers';
import { callServer } from '../../server/testing';
import type { RunningPlatform } from '../../start';
import type { Flow } from './mail-link';

export type Kind = Flow | 'call';

/**
 * Pairs each kind of link with the server and path that take its token. As a `Record` over `Kind`,
 * it stops compiling when a flow is added without an entry here.
 */
const checks: Record<Kind, [ServerName, string]> = {
  forms: ['api', `/api/vorabel/v4/${ApiEndpoints.verifyApplessFormToken}`],
  document: ['api', `/api/vorabel/v4/${ApiEndpoints.verifyApplessDocumentToken}`],
  message: ['api', `/api/vorabel/v5/${ApiEndpoints.verifyApplessMessageToken}`],
  download: ['api', `/api/vorabel/v4/${ApiEndpoints.tokenValidate}`],
  'user-consent': ['api', `/api/vorabel/v4/${ApiEndpoints.tokenValidate}`],
  'visit-view': ['visits', `/${ApiEndpoints.verifyApplessVisitToken}`],
  call: ['api', `/api/vorabel/v4/${ApiEndpoints.verifyVideoToken}`],
};
export const kinds = Object.keys(checks) as Kind[];

/** As a browser does that follows the link. */
export async function openLink(platform: RunningPlatform, kind: Kind, token: string) {
  const [server, path] = checks[kind];
  const isPost = kind === 'message';
  // A message token travels in a JSON body. For the other kinds it goes into the query as it is,
  // so it must hold no character that a URL would need encoded.
  const answer = await callServer(platform, server, isPost ? path : `${path}?token=${token}`, {
    ...(isPost && { method: 'POST', body: JSON.stringify({ token }) }),
  });
  const reply = await answer.text();
  // Searches the raw text because the replies nest the session at different depths. Without a
  // match the session is an empty string.
  const [, session = ''] = /"authenticationToken":"([^"]+)"/.exec(reply) ?? [];
  return { reply, session };
}
