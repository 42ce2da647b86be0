import { createHash } from 'node:crypto';

/**
 * What the app may load, run and call, as the value of a "Content-Security-Policy" header: its own
 * files, the servers of the installation and the outside services that it names.
 *
 * @param {string} page the built index.html, of whose scripts no other may stand in the page
 * @param {Record<string, unknown>} environment
 * @param {readonly string[]} serviceOrigins from where outside services load their parts
 */
export function securityPolicy(page, environment, serviceOrigins = []) {
  const originsOf = (names) =>
    Object.entries(environment)
      .filter(([name, value]) => names.test(name) && /^https?:/.test(value))
      .map(([, value]) => new URL(value).origin);
  const servers = originsOf(/./);
  const socket = originsOf(/^socketUrl$/).map((origin) => origin.replace('http', 'ws'));
  const services = [...originsOf(/ScriptUrl$/), ...serviceOrigins];
  const identity = originsOf(/^oktaBaseUrl$/);
  const framed = originsOf(/^(machFormUrl|cmisApiBaseUrl|assetUrl|apiServer)$/);
  const scripts = [...page.matchAll(/<script(?![^>]* src=)[^>]*>([^]*?)<\/script>/g)].map(
    ([, code]) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`,
  );

  const rules = {
    'default-src': ["'self'", 'data:', 'blob:', ...servers, ...socket, ...services],
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...scripts, ...services],
    // Angular puts the style of each component into the page when it is first shown.
    'style-src': ["'self'", "'unsafe-inline'", ...services],
    // Messages and notices may hold pictures from anywhere.
    'img-src': ['*', 'data:', 'blob:'],
    'frame-src': ["'self'", 'blob:', ...framed, ...identity, ...services],
    'worker-src': ["'self'", 'blob:'],
    'object-src': ["'none'"],
    'base-uri': ["'self'"],
    'form-action': ["'self'", ...identity],
    'frame-ancestors': ["'self'"],
  };
  return Object.entries(rules)
    .map(([rule, sources]) => [rule, ...new Set(sources)].join(' '))
    .join('; ');
}
