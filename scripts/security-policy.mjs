import { createHash } from 'node:crypto';

/**
 * What the app may run and show in frames, as the value of a "Content-Security-Policy" header: its own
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
  const services = [...originsOf(/ScriptUrl$/), ...serviceOrigins];
  const scripts = [...page.matchAll(/<script(?![^>]* src=)[^>]*>([^]*?)<\/script>/g)].map(
    ([, code]) => `'sha256-${createHash('sha256').update(code).digest('base64')}'`,
  );

  const rules = {
    // Each clinic's settings name further servers, and messages may hold pictures from anywhere.
    'default-src': ['*', 'data:', 'blob:'],
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...scripts, ...services],
    // Angular puts the style of each component into the page when it is first shown.
    'style-src': ["'self'", "'unsafe-inline'", ...services],
    'frame-src': ["'self'", 'blob:', ...originsOf(/./), ...services],
    'worker-src': ["'self'", 'blob:'],
    'object-src': ["'none'"],
    'base-uri': ["'self'"],
    'form-action': ["'self'", ...originsOf(/^oktaBaseUrl$/)],
    'frame-ancestors': ["'self'"],
  };
  return Object.entries(rules)
    .map(([rule, sources]) => [rule, ...new Set(sources)].join(' '))
    .join('; ');
}

/** The setting of nginx that sends the policy. No text there may be longer than 4 kB, and long server names make one. */
export function nginxSetting(policy) {
  const parts = policy.match(/.{1,4000}/g);
  const names = parts.map((_, place) => `$security_policy_${place + 1}`);
  return [
    ...parts.map((part, place) => `map $host ${names[place]} {\n  default "${part}";\n}\n`),
    // The header takes more room than many a script, so it goes out with pages only.
    `map $sent_http_content_type $security_policy {\n  ~^text/html "${names.join('')}";\n}\n`,
  ].join('');
}
