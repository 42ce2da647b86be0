import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

import { nowInSeconds } from './clock';

/** What a token allows: one user, one item, by one flow. Anybody can read it, nobody can change it. */
export interface LinkClaims {
  /** Such as "forms" or "video". A token is worth nothing in another flow. */
  flow: string;
  userId: number;
  itemId: number | string;
  /** By which the link went out. */
  channel?: 'email' | 'sms';
  [more: string]: unknown;
}

export type TokenReading =
  { claims: LinkClaims; isExpired?: undefined } | { claims?: undefined; isExpired: boolean };

const fifteenDays = 15 * 24 * 60 * 60;

/** Signs the tokens in links, with a key that lasts as long as the platform runs. */
export class LinkTokens {
  private readonly key = randomBytes(32);

  sign(claims: LinkClaims, secondsValid = fifteenDays): string {
    const content = [{ alg: 'HS256' }, { ...claims, exp: nowInSeconds() + secondsValid }]
      .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
      .join('.');
    return `${content}.${this.signature(content)}`;
  }

  /** Has no claims for a forged or expired token, or for one of another flow than those given. */
  read(token: unknown, ...flows: string[]): TokenReading {
    const [head, body = '', ...rest] = String(token).split('.');
    const [given, due] = [rest.join('.'), this.signature(`${head}.${body}`)].map((text) =>
      Buffer.from(text),
    );
    if (given.length !== due.length || !timingSafeEqual(given, due)) return { isExpired: false };
    const claims = JSON.parse(Buffer.from(body, 'base64url').toString()) as LinkClaims;
    if (!flows.includes(claims.flow)) return { isExpired: false };
    return Number(claims['exp']) > nowInSeconds() ? { claims } : { isExpired: true };
  }

  private signature(content: string): string {
    return createHmac('sha256', this.key).update(content).digest('base64url');
  }
}
