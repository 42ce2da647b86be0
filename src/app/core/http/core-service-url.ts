import { environment } from '../../../environments/environment';

const corePaths = ['coreservice'];

/** Whether an endpoint path or a full address belongs to the core service. */
export function isCoreServiceUrl(url: string, base: string = environment.javaApiBase): boolean {
  // An unset base would claim every address and silence the errors of all servers.
  const prefixes = base ? [...corePaths, base] : corePaths;
  return prefixes.some((prefix) => url.startsWith(prefix));
}
