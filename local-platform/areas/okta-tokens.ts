/*
 * Gives out and checks tokens in the manner of OpenID Connect. The session token from the sign-in
 * is exchanged at authorize for a code, and the code at the token endpoint for an access, a
 * refresh and an ID token. The grants behind them live in world.identity; those that are exchanged
 * are taken out of it, so none of them works twice. The challenge and the nonce of the app travel
 * inside the grant of the code until the tokens are made.
 */
import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import { redirect } from '../server/choice-page';
import { fieldsOf } from '../server/incoming';
import { Answer, Refusal } from '../server/route';
import { challengeOf, publicKeys, signedToken, type Grant } from '../world/identity-grants';
import type { World } from '../world/world';
import { learningPage } from './learning-platform';

/**
 * A path and not a full address: the routes begin with it, and issuerOf makes it absolute for the
 * discovery document and the iss claim, which clients compare.
 */
const issuer = 'oauth2/default';
/** By this id the identity service knows the app. */
const clientId = 'local';
/** Of the app in a browser and on phones. */
const allowedRedirectUri =
  /^(http:\/\/([\w]+\.)?localhost(:\d+)?|capacitor:\/\/localhost)\/login(\/callback)?$/;

/** The part of the identity service that gives out tokens, as OAuth has it. */
export const oktaTokens: Area = {
  routes: [
    {
      method: 'GET',
      server: 'identity',
      endpoint: `${issuer}/.well-known/openid-configuration`,
      open: true,
      answer: (_call, { world }) => ({
        issuer: issuerOf(world),
        authorization_endpoint: `${issuerOf(world)}/v1/authorize`,
        token_endpoint: `${issuerOf(world)}/v1/token`,
        jwks_uri: `${issuerOf(world)}/v1/keys`,
        code_challenge_methods_supported: ['S256'],
      }),
    },
    {
      method: 'GET',
      server: 'identity',
      endpoint: `${issuer}/v1/keys`,
      open: true,
      answer: () => publicKeys(),
    },
    {
      method: 'GET',
      server: 'identity',
      endpoint: `${issuer}/v1/authorize`,
      open: true,
      answer: ({ query }, { world }) => {
        // With an idp parameter the request is left to learningPage, and no session token is
        // looked for here.
        if (query['idp']) return learningPage(query);
        const { state, code_challenge: challenge, nonce, sessionToken } = query;
        if (query['client_id'] !== clientId || !allowedRedirectUri.test(query['redirect_uri'])) {
          throw new Refusal(400, 'The identity service does not know this app.');
        }
        // Taking the session token uses it up, so this follows the check of the app: a refused
        // request does not cost the token.
        const session = world.identity.take('session', sessionToken);
        if (!session) {
          const text = 'The client specified not to prompt, but the user is not logged in.';
          return messageToOpener({ state, error: 'login_required', error_description: text });
        }
        // The state goes back at once so that the app can match the answer to its request, while
        // challenge and nonce wait in the grant for the token request.
        const { personId } = session;
        return messageToOpener({
          state,
          code: world.identity.give({ kind: 'code', personId, challenge, nonce }),
        });
      },
    },
    {
      method: 'POST',
      server: 'identity',
      endpoint: `${issuer}/v1/token`,
      open: true,
      answer: (call, { world }) => {
        const grant = redeem(fieldsOf(call.body), world);
        return grant ? tokensFor(grant, world) : refusedGrant;
      },
    },
    {
      method: 'POST',
      server: 'identity',
      endpoint: `${issuer}/v1/revoke`,
      open: true,
      answer: ({ body }, { world }) => world.identity.revoke(fieldsOf(body)['token']),
    },
    {
      method: 'GET',
      server: 'identity',
      endpoint: `${issuer}/v1/logout`,
      open: true,
      answer: ({ query }) => {
        const redirectUri = query['post_logout_redirect_uri'];
        if (!allowedRedirectUri.test(redirectUri)) {
          throw new Refusal(400, 'The identity service sends nobody to the given address.');
        }
        return redirect(redirectUri);
      },
    },
    {
      method: 'DELETE',
      server: 'identity',
      endpoint: 'api/v1/sessions/me',
      open: true,
      answer: () => new Answer(204),
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.manageIdmToken,
      answer: ({ headers, user }, { world }) => {
        const grant = world.identity.find('access', headers['idmtoken']);
        // A token that is not found gives undefined here, which equals no user's id, so it is
        // refused just like somebody else's token.
        if (grant?.personId !== user.id) throw new Refusal(400, 'This is not your token.');
        return { status: 1 };
      },
    },
  ],
};

const refusedGrant = new Answer(400, {
  error: 'invalid_grant',
  error_description: 'The refresh token is invalid or expired.',
});

/** A code or a refresh token works once, and a code only for whoever has asked for it. */
function redeem(fields: Record<string, unknown>, world: World): Grant | undefined {
  // A wrong client is turned away before anything is taken, so the code or refresh token stays
  // usable.
  if (fields['client_id'] !== clientId) return undefined;
  if (fields['grant_type'] === 'refresh_token') {
    return world.identity.take('refresh', fields['refresh_token']);
  }
  // The code is taken before its verifier is checked, so a wrong verifier uses it up as well.
  const grant = world.identity.take('code', fields['code']);
  // The app sent the challenge to authorize and now sends the verifier it was derived from; only
  // the same derivation gives an equal value.
  return grant?.challenge === challengeOf(fields['code_verifier']) ? grant : undefined;
}

function tokensFor({ personId, nonce }: Grant, world: World) {
  const { identity } = world;
  const iat = Math.floor(Date.now() / 1000);
  // The life for the next tokens holds for a single issue and is cleared below. With nextTokenLife
  // 10 and tokenLife 3600, this answer says 10 and the following one 3600. Even 0 is respected,
  // because ?? skips only null and undefined.
  const life = identity.nextTokenLife ?? identity.tokenLife;
  identity.nextTokenLife = undefined;
  const claims = {
    iss: issuerOf(world),
    sub: String(personId),
    iat,
    exp: iat + life,
  };
  // The access token is stored under its own signed text, by which it is found later, while the ID
  // token is signed but not stored. After a refresh the grant carries no nonce, so the ID token
  // has none either.
  return {
    token_type: 'Bearer',
    expires_in: life,
    scope: 'openid profile email offline_access',
    access_token: identity.give(
      { kind: 'access', personId },
      signedToken({ ...claims, cid: clientId }),
    ),
    refresh_token: identity.give({ kind: 'refresh', personId }),
    id_token: signedToken({ ...claims, aud: clientId, nonce }),
  };
}

function issuerOf({ links }: World): string {
  return links.to('identity', issuer);
}

/** The app asks in a frame that nobody sees, and is answered by a message. */
function messageToOpener(message: Record<string, string | undefined>): Answer {
  // A value containing a closing script tag would end the script early. The escape prevents that
  // and reads as the same character inside a JavaScript string. Fields that are undefined drop out
  // of the JSON.
  const text = JSON.stringify(message).replace(/</g, '\\u003c');
  return new Answer(200, `<script>parent.postMessage(${text}, '*')</script>`, {
    'Content-Type': 'text/html; charset=utf-8',
  });
}
