import { Answer, type Route } from './route';
import type { ServerName } from './servers';

/**
 * The script by which the app uses somebody else's service. It knows the calls that the app makes,
 * and its server never sees a session.
 */
export function outsideScript(server: ServerName, endpoint: string, script: string): Route {
  return {
    method: 'GET',
    server,
    endpoint,
    open: true,
    answer: () => new Answer(200, script, { 'Content-Type': 'text/javascript' }),
  };
}
