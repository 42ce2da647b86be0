import { ActivityNames } from '../../src/app/core/constants/activity-names';
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';

/**
 * Each server answers under a host name of its own, as in production: the app tells the core
 * service from the main API by its address, and nothing may depend on a shared origin.
 */
export const ServerHosts = {
  app: 'localhost',
  api: 'api.localhost',
  middleware: 'middleware.localhost',
  core: 'core.localhost',
  visits: 'visits.localhost',
  forms: 'forms.localhost',
  files: 'files.localhost',
  socket: 'socket.localhost',
  push: 'push.localhost',
  identity: 'id.localhost',
  partner: 'partner.localhost',
  help: 'help.localhost',
  captcha: 'captcha.localhost',
  maps: 'maps.localhost',
  video: 'video.localhost',
  enrolment: 'enrol.localhost',
  mail: 'mail.localhost',
} as const;

export type ServerName = keyof typeof ServerHosts;

/** GraphQL endpoints and web hooks share hosts with others but have rules of their own. */
export type ServerKind = ServerName | 'graphql' | 'hooks';

/** The server that a request is for, by its "Host" header; a bare address means the app. */
export function serverOfHost(host = ''): ServerName {
  const name = host.replace(/:\d+$/, '').toLowerCase();
  const known = Object.entries(ServerHosts).find(([, serverHost]) => serverHost === name);
  return (known?.[0] as ServerName | undefined) ?? 'app';
}

export function serverOfCall(host: string | undefined, path: string): ServerKind {
  if (path.endsWith(ActivityNames.gql)) {
    return 'graphql';
  }
  return path.startsWith('/hook/') ? 'hooks' : serverOfHost(host);
}

/**
 * The headers in which each server takes the session token, with the word that stands before it.
 * A server that is missing here belongs to somebody else and must never see one.
 */
export const tokenHeaders: Readonly<Partial<Record<ServerKind, Record<string, string>>>> = {
  api: { 'authentication-token': '' },
  graphql: { authorizationtoken: '' },
  hooks: { authorization: 'Session ' },
  core: { 'authentication-token': '' },
  // Its attachments are fetched like any other file.
  visits: { authorization: '', 'authentication-token': '' },
  forms: { 'authentication-token': '' },
  files: { 'authentication-token': '' },
  push: { 'authentication-token': '', authorization: 'Session ' },
};

/** The calls that take a booking's token, in "Authorization", in place of a session's. */
export function takesBookingToken(server: ServerKind, path: string): boolean {
  const { getSlotsUrl, slotAvailabilityUrl, createVisitUrl } = ApiEndpoints;
  const endpoints = [getSlotsUrl, slotAvailabilityUrl, createVisitUrl];
  return server === 'core' && endpoints.some((endpoint) => path === `/${endpoint}`);
}

/** An error in the words of the server that reports it. */
export function errorBody(server: ServerKind, status: number, message: string): unknown {
  switch (server) {
    case 'core':
      return { status, message, customerMessages: [message] };
    case 'api':
      return { message, data: { errors: [{ message }] } };
    case 'graphql':
      return { errors: [{ message }] };
    default:
      return { message };
  }
}
