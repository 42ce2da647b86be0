/*
 * Plays the sign-in service of an organisation and the part of the clinic's servers that deals
 * with it. signInLink and providerSettings tell the app where to send somebody. The authorize page
 * then offers the people of that mail domain, and approve stores a fresh code in world.authCodes
 * and sends the browser back with it. providerUser finally trades the code for a person. Codes are
 * the only state these steps share.
 */
import { randomUUID } from 'node:crypto';

import type { Area } from '../area';
import { choicePage, redirect } from '../server/choice-page';
import { fieldsOf } from '../server/incoming';
import { Refusal, type Call } from '../server/route';
import type { IdentityProvider } from '../world/outside';
import type { Person } from '../world/people';
import { displayName } from '../world/user-record';
import type { World } from '../world/world';

/** An organisation's own sign-in, as OpenID Connect has it: it sends people back with a code. */
export const identityProvider: Area = {
  routes: [
    {
      method: 'GET',
      server: 'identity',
      endpoint: 'provider/.well-known/openid-configuration',
      open: true,
      answer: (_call, { world }) => {
        // The authorize address is built on the issuer, and providerSettings gives out the same
        // base, so the three must change together.
        const issuer = world.links.to('identity', 'provider');
        return { issuer, authorization_endpoint: `${issuer}/authorize` };
      },
    },
    {
      method: 'GET',
      server: 'identity',
      endpoint: 'provider/authorize',
      open: true,
      answer: ({ query }, { world }) => {
        const provider = providerOfRequest(query, world);
        // Only people whose username lies in the provider's domain are offered. The request's own
        // parameters go along in each link, because approve needs them again.
        const people = world.people.filter(({ username }) => belongsTo(provider, username));
        return choicePage(
          `${provider.name} sign-in`,
          `Vorabel wants to know who you are. You typed ${query['login_hint'] ?? 'nothing'}.`,
          people.map((person) => ({
            label: `Continue as ${displayName(person)}`,
            url: `approve?${new URLSearchParams({ ...query, person: String(person.id) })}`,
          })),
        );
      },
    },
    {
      method: 'GET',
      server: 'identity',
      endpoint: 'provider/approve',
      open: true,
      answer: ({ query }, { world }) => {
        // Called for its refusals alone. This address can be opened without the page before it, so
        // the request is checked once more before a code is made.
        providerOfRequest(query, world);
        const { redirect_uri: redirectUri, state } = query;
        const code = randomUUID();
        // The address is kept with the code so that providerUser can compare where the code really
        // came back.
        world.authCodes.set(code, { personId: Number(query['person']), redirectUri });
        return redirect(`${redirectUri}?${new URLSearchParams({ code, state })}`);
      },
    },
  ],
};

/** How an organisation's people sign in, by their mail domain. */
export function signInLink(world: World, call: Call) {
  const { domain, username } = fieldsOf(call.body);
  // Two separate lookups: the domain finds the provider, the username finds the account's
  // identity. One may be there without the other.
  const provider = world.identityProviders.find((one) => one.domain === domain);
  const identity = world.findAccount(username)?.identity;
  return {
    talentlmsEnabled: !!provider?.hasLearningPlatform,
    talentlmsIdpId: provider?.hasLearningPlatform ? 'learning' : '',
    oktaEnabled: !!identity,
    ssoId: identity?.id ?? '',
    app_auth_link: provider ? linkOf(world, provider) : '',
  };
}

/** What the app needs to know to send somebody to the provider. */
export function providerSettings(world: World, call: Call): unknown {
  const provider = providerOfCall(world, call);
  if (!provider) return { status: 0, message: 'This organisation has no sign-in of its own.' };
  return {
    status: 1,
    data: {
      harbrook_baseurl: world.links.to('identity', 'provider'),
      harbrook_clientId: provider.clientId,
      harbrook_scope: 'openid profile email',
      response_type: 'code',
    },
  };
}

/** Whom the provider has signed in with the code that came back. */
export function providerUser(world: World, call: Call): Person | undefined {
  const { code, url } = fieldsOf(call.body);
  const authCode = world.authCodes.get(String(code));
  // Deleted before anything is checked, so a code works once, even when the attempt fails.
  world.authCodes.delete(String(code));
  const provider = providerOfCall(world, call);
  // The app reports the whole address it was opened with, code and state included, so only its
  // beginning has to match.
  if (!authCode || !provider || !String(url).startsWith(authCode.redirectUri)) return undefined;
  const person = world.person(authCode.personId);
  // The person's id came from the query of approve, which anyone can write, so the domain is
  // checked here again.
  return belongsTo(provider, person.username) ? person : undefined;
}

function providerOfCall(world: World, call: Call): IdentityProvider | undefined {
  const fields = fieldsOf(call.body);
  // Domain and link must fit together. The app returns the link it got from signInLink, and linkOf
  // has to build the very same string again for the comparison to hold.
  return world.identityProviders.find(
    (provider) =>
      provider.domain === fields['email_domain_name'] &&
      linkOf(world, provider) === fields['appAuthUrl'],
  );
}

function linkOf({ links }: World, { domain }: IdentityProvider): string {
  return links.to('identity', 'provider', { for: domain });
}

function belongsTo({ domain }: IdentityProvider, username: string): boolean {
  return username.endsWith(`@${domain}`);
}

/** Refuses what a provider would refuse. */
function providerOfRequest(query: Record<string, string>, world: World): IdentityProvider {
  const provider = world.identityProviders.find(({ clientId }) => clientId === query['client_id']);
  if (!provider) throw new Refusal(400, 'This provider does not know the app.');
  const returnsToApp = /^(http:\/\/[\w.]*localhost:\d+\/login|vorabel:\/\/sso)$/;
  if (!returnsToApp.test(query['redirect_uri'])) {
    throw new Refusal(400, 'This provider sends nobody to the given address.');
  }
  // The scope is a list parted by spaces: "openid profile email" passes, while "openidx" does not.
  if (query['response_type'] !== 'code' || !query['scope']?.split(' ').includes('openid')) {
    throw new Refusal(400, 'This provider answers requests for a code in the scope "openid".');
  }
  // The clinic's servers redeem the code, and hold no verifier that would fit the challenge.
  if ('code_challenge' in query) throw new Refusal(400, 'Nobody could redeem such a code.');
  return provider;
}
