import type { IncomingHttpHeaders } from 'node:http';

import { tokenHeaders, type ServerKind } from './servers';

/** Headers that only tell the app's own HTTP client what to do. */
const inwardHeaders = ['loader', 'token-type', 'skiperrorhandling'];
const sessionHeaders = ['authentication-token', 'authorization', 'authorizationtoken'];

/**
 * What a request must never carry, whatever the test is about: the app's instructions to itself, a
 * cookie, or a token in the wrong header, in the wrong form or on a stranger's server. An empty
 * token is allowed, since the app sends one while nobody is signed in.
 */
export function findViolations(
  server: ServerKind,
  headers: IncomingHttpHeaders,
  isGivenOut: (token: string) => boolean,
  allowed = tokenHeaders[server] ?? {},
): string[] {
  // A browser asks beforehand whether it may send a header, and is then refused: that counts too.
  const announced = String(headers['access-control-request-headers'] ?? '')
    .toLowerCase()
    .split(/\s*,\s*/);
  const carries = (name: string): boolean => name in headers || announced.includes(name);
  // In this header an app tells the identity service which app it is.
  const namesApp = server === 'identity' && /^(Basic .*)?$/.test(headers.authorization ?? '');

  return [
    ...inwardHeaders.filter(carries).map((name) => `carries the header "${name}"`),
    ...(carries('cookie') ? ['carries a cookie'] : []),
    ...sessionHeaders
      .filter((name) => carries(name) && !(name in allowed))
      .filter((name) => !(namesApp && name === 'authorization'))
      .map((name) => `carries "${name}", which this server does not take`),
    ...Object.entries(allowed)
      .filter(([name, word]) => !isTokenInForm(headers[name], word, isGivenOut))
      .map(([name]) => `carries a token in "${name}" that no server ever gave out in this form`),
  ];
}

function isTokenInForm(
  value: unknown,
  word: string,
  isGivenOut: (token: string) => boolean,
): boolean {
  if (value === undefined || value === '' || value === word.trim()) {
    return true;
  }
  const text = String(value);
  return text.startsWith(word) && isGivenOut(text.slice(word.length));
}

/** The session token of a request, from whichever header its server takes it in. */
export function tokenOf(server: ServerKind, headers: IncomingHttpHeaders): string {
  for (const [name, word] of Object.entries(tokenHeaders[server] ?? {})) {
    const value = headers[name];
    if (typeof value === 'string' && value.startsWith(word)) {
      return value.slice(word.length);
    }
  }
  return '';
}
