import { createHash, generateKeyPairSync, randomUUID, sign } from 'node:crypto';

export type GrantKind = 'state' | 'session' | 'code' | 'access' | 'refresh' | 'reset';

export interface Grant {
  kind: GrantKind;
  personId: number;
  /** Of a code: what its redeemer has to know, and what the answer has to repeat. */
  challenge?: string;
  nonce?: string;
}

/** Everything secret that the identity service has given out and not taken back. */
export class IdentityGrants {
  /** Seconds for which an access token is good; a test may shorten it. */
  tokenLife = 3600;
  /** The same for the next token alone. */
  nextTokenLife?: number;
  private readonly grants = new Map<string, Grant>();

  give(grant: Grant, secret: string = randomUUID()): string {
    this.grants.set(secret, grant);
    return secret;
  }

  find(kind: GrantKind, secret: unknown): Grant | undefined {
    const grant = this.grants.get(String(secret));
    return grant?.kind === kind ? grant : undefined;
  }

  /** For what works only once. */
  take(kind: GrantKind, secret: unknown): Grant | undefined {
    const grant = this.find(kind, secret);
    if (grant) this.revoke(secret);
    return grant;
  }

  revoke(secret: unknown): void {
    this.grants.delete(String(secret));
  }

  /** The user's sessions there have ended: no refresh token of theirs works any more. */
  endSessions(personId: number): void {
    for (const [secret, grant] of this.grants) {
      if (grant.personId === personId) this.grants.delete(secret);
    }
  }
}

const algorithm = 'RS256';
const keyId = 'local';
let keys: ReturnType<typeof makeKeys> | undefined;

function makeKeys() {
  return generateKeyPairSync('rsa', { modulusLength: 2048 });
}

/** Made when first needed, and once for all platforms of a process: it takes a moment. */
function signingKeys() {
  return (keys ??= makeKeys());
}

export function publicKeys(): unknown {
  const key = signingKeys().publicKey.export({ format: 'jwk' });
  return { keys: [{ ...key, alg: algorithm, kid: keyId, use: 'sig' }] };
}

export function signedToken(claims: object): string {
  const text = [
    { alg: algorithm, kid: keyId },
    { jti: randomUUID(), ...claims },
  ]
    .map((part) => Buffer.from(JSON.stringify(part)).toString('base64url'))
    .join('.');
  return `${text}.${sign('sha256', Buffer.from(text), signingKeys().privateKey).toString('base64url')}`;
}

export function challengeOf(verifier: unknown): string {
  return createHash('sha256').update(String(verifier)).digest('base64url');
}
