import { environment } from '../../../environments/environment';
import { StartEndpoints } from '../constants/start-endpoints';
import { CoreActivities } from '../constants/core-activities';

const corePaths = ['coreservice'];

/** Whether an endpoint path or a full address belongs to the core service. */
export function isCoreServiceUrl(url: string, base: string = environment.javaApiBase): boolean {
  // An unset base would claim every address and silence the errors of all servers.
  const prefixes = base ? [...corePaths, base] : corePaths;
  return prefixes.some((prefix) => url.startsWith(prefix));
}

/** The check of a visit link: its page explains a refusal itself. */
export function isApplessVisitTokenPath(url: string): boolean {
  return fullUrl(url).pathname.slice(1) === StartEndpoints.verifyApplessVisitToken;
}

export function isActivityUrl(url: string): boolean {
  return url.includes(StartEndpoints.trackActivity);
}

export function isSessionUrl(url: string): boolean {
  return url.includes(StartEndpoints.getUserSessionDataByToken);
}

export function isGraphqlUrl(url: string): boolean {
  return url.includes(CoreActivities.gql);
}

/** Texts and pictures that come with the app, which the browser may hold while it is offline. */
export function isOwnAsset(url: string): boolean {
  return fullUrl(url).href.startsWith(fullUrl('assets/').href);
}

const ownServers = [
  environment.apiServer,
  environment.graphQlServer,
  environment.graphQlMiddleware,
  environment.javaApiBase,
  environment.visitScheduleRootApi,
  environment.machFormUrl,
  environment.assetUrl,
  environment.DOCUMENT_DOWNLOAD_URL,
];

/**
 * Whether an address may be given the session token. Links in messages are written by other people
 * and may lead anywhere.
 */
export function isOwnServer(url: string): boolean {
  const originOf = (address: string) =>
    URL.canParse(address, document.baseURI) && fullUrl(address).origin;
  const origin = originOf(url);
  return !!origin && origin !== 'null' && ownServers.some((server) => originOf(server) === origin);
}

function fullUrl(url: string): URL {
  return new URL(url, document.baseURI);
}
