/*
 * Answers the requests of a sign-in at the identity service. A user name and password lead either
 * straight to a session token or, where a second factor is set, to a state token that the
 * follow-up requests present so that the server knows whose sign-in goes on. Both tokens are
 * grants kept in world.identity, and the checks of password and code both count wrong guesses
 * through limitGuesses. The session token is not the end of the way: the authorize endpoint
 * exchanges it for a code.
 */
import type { Area } from '../area';
import { fieldsOf } from '../server/incoming';
import { Answer, type Call, type Route } from '../server/route';
import type { Person } from '../world/people';
import type { World } from '../world/world';
import { limitGuesses } from './links/guess-limit';
import { mailPasswordResetLink } from './password-reset';

/** Of every authenticator app in this world. */
const authenticatorCode = '246810';

const questions = [
  { question: 'disliked_food', questionText: 'What is the food you least liked as a child?' },
  { question: 'first_award', questionText: 'What did you earn your first medal or award for?' },
];

/** The part of the identity service that finds out who somebody is, step by step. */
export const oktaSignIn: Area = {
  routes: [
    step('authn', (call, { world }) => {
      const { username, password } = fieldsOf(call.body);
      const person = world.findAccount(username);
      // An unknown user name, an account without an identity id and a wrong password share this
      // answer.
      const refused = failure(401, 'E0000004', 'Authentication failed');
      // This has to come before the guess, because wrong guesses are counted for a person and here
      // there may be none.
      if (!person?.identity?.id) return refused;
      const problem = guess(world, person, person.password === password, refused);
      if (problem) return problem;
      // The value 'missing' counts as a second factor too, so somebody who has yet to set one up
      // also gets a state token instead of a session.
      return person.identity.secondFactor
        ? askForSecondFactor(person, world)
        : signedIn(person, world);
    }),
    step('authn/factors/totp/verify', (call, { world }) => {
      const fields = fieldsOf(call.body);
      const person = personOfStateToken(fields, world);
      if (!person) return expired;
      const isRight = fields['passCode'] === authenticatorCode;
      const refused = failure(403, 'E0000068', 'Invalid Passcode/Answer');
      // A right code makes guess return undefined, and only then does signedIn run and give out a
      // session token.
      return guess(world, person, isRight, refused) ?? signedIn(person, world);
    }),
    {
      method: 'GET',
      server: 'identity',
      endpoint: 'api/v1/users/{id}/factors/questions',
      open: true,
      answer: () => questions,
    },
    step('authn/factors', ({ body }, { world }) => {
      const person = personOfStateToken(fieldsOf(body), world);
      if (!person) return expired;
      // The assertion holds for state tokens from askForSecondFactor, which the authn step reaches
      // only for a person with an identity.
      person.identity!.secondFactor = undefined;
      return signedIn(person, world);
    }),
    step('authn/cancel', ({ body }, { world }) => {
      world.identity.revoke(fieldsOf(body)['stateToken']);
      return {};
    }),
    step('authn/recovery/password', ({ body }, { world }) => {
      const person = world.findAccount(fieldsOf(body)['username']);
      // Nobody learns here who has an account.
      if (person?.identity?.id) mailPasswordResetLink(world, person);
      return {
        status: 'RECOVERY_CHALLENGE',
        factorResult: 'WAITING',
        factorType: 'EMAIL',
        recoveryType: 'PASSWORD',
      };
    }),
  ],
};

/** One request of a sign-in. The identity service takes them without a token. */
function step(path: string, answer: (call: Call, platform: { world: World }) => unknown): Route {
  return { method: 'POST', server: 'identity', endpoint: `api/v1/${path}`, open: true, answer };
}

/**
 * Handlers read this constant only when a request comes in, so it may stand below the routes. It
 * can be built here because failure is a hoisted function.
 */
const expired = failure(401, 'E0000011', 'Invalid token provided');

function failure(status: number, errorCode: string, errorSummary: string): Answer {
  return new Answer(status, { errorCode, errorSummary, errorCauses: [] });
}

/** What is answered to a wrong password or code, and to any after too many of them. */
function guess(world: World, person: Person, isRight: boolean, refused: Answer) {
  // This marker tells an ordinary wrong guess from the text that limitGuesses returns by itself.
  // 'wrong' becomes the caller's refusal, any other text becomes E0000119 with that text as its
  // summary, and undefined lets the caller go on.
  const wrong = 'wrong';
  const problem = limitGuesses(world, person, () => (isRight ? undefined : wrong));
  return problem && (problem === wrong ? refused : failure(401, 'E0000119', problem));
}

function signedIn(person: Person, { identity }: World): unknown {
  return {
    status: 'SUCCESS',
    expiresAt: inMinutes(5),
    sessionToken: identity.give({ kind: 'session', personId: person.id }),
    _embedded: { user: userOf(person) },
  };
}

/** The password was right, but a code or the choice of a question has to follow. */
function askForSecondFactor(person: Person, { identity, links }: World): unknown {
  const api = links.to('identity', 'api/v1');
  const link = (path: string, method = 'POST') => ({
    href: `${api}/${path}`,
    hints: { allow: [method] },
  });
  // 'missing' leads to MFA_ENROLL with a question still to be set up, and any other value to
  // MFA_REQUIRED with the authenticator app. Status and factor both follow from this one flag, so
  // they cannot disagree.
  const isMissing = person.identity?.secondFactor === 'missing';
  const factor = isMissing
    ? {
        factorType: 'question',
        provider: 'OKTA',
        vendorName: 'OKTA',
        status: 'NOT_SETUP',
        enrollment: 'REQUIRED',
        _links: {
          questions: link(`users/${person.id}/factors/questions`, 'GET'),
          enroll: link('authn/factors'),
        },
      }
    : {
        id: 'totp',
        factorType: 'token:software:totp',
        provider: 'GOOGLE',
        vendorName: 'GOOGLE',
        profile: { credentialId: person.username },
        _links: { verify: link('authn/factors/totp/verify') },
      };
  return {
    status: isMissing ? 'MFA_ENROLL' : 'MFA_REQUIRED',
    stateToken: identity.give({ kind: 'state', personId: person.id }),
    expiresAt: inMinutes(5),
    _embedded: { user: userOf(person), factors: [factor] },
    _links: { cancel: link('authn/cancel') },
  };
}

/** Whose sign-in this request carries on. */
function personOfStateToken(
  { stateToken }: Record<string, unknown>,
  world: World,
): Person | undefined {
  // The token is looked up with find and not taken, so after a mistyped code the same state token
  // still serves for the next try.
  const grant = world.identity.find('state', stateToken);
  return grant && world.person(grant.personId);
}

function userOf({ id, username, firstName, lastName }: Person): unknown {
  return {
    id: String(id),
    profile: { login: username, firstName, lastName, locale: 'en', timeZone: 'America/New_York' },
  };
}

/**
 * For 5 minutes this adds 5 * 60,000 = 300,000 milliseconds to the current time and writes the
 * result in UTC.
 */
function inMinutes(minutes: number): string {
  return new Date(Date.now() + minutes * 60_000).toISOString();
}
