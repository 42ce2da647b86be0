/*
 * Signs people in by user name with a password, a one-time code or both, and answers requests for
 * the identity provider's sign-in link. A login is checked in a fixed order: the person and any
 * identity token, the credentials under the limit on guesses, then the state of the account. Only
 * after these are the code used up, a session opened and the person's record changed. A login that
 * carries a notification id leaves this path at once and is handled elsewhere.
 */
import { randomUUID } from 'node:crypto';

import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../src/app/core/constants/app-constants';
import type { Area } from '../area';
import { fieldsOf } from '../server/incoming';
import type { Call } from '../server/route';
import { accountRefusal } from '../world/account-refusal';
import { nowInSeconds } from '../world/clock';
import type { IdentityAccount, Person } from '../world/people';
import { userRecord } from '../world/user-record';
import type { World } from '../world/world';
import { signInLink } from './identity-provider';
import { limitGuesses } from './links/guess-limit';
import { homeLogin } from './links/identity';
import { isCodeRight, useUpCode } from './one-time-codes';
import { isUpdateAvailable } from './configuration';

const { loginResponseStatus } = AppConstants;

/**
 * Shared by an unknown user name, another person's identity token and wrong credentials, so this
 * answer does not tell which of them it was.
 */
const wrongCredentials = {
  code: loginResponseStatus.Unauthorized,
  status: AppConstants.statusFailure,
  message: 'The user name or password is wrong.',
};

export const signIn: Area = {
  routes: [
    {
      method: 'POST',
      endpoint: ApiEndpoints.getAppAuthURL,
      open: true,
      answer: (call, { world }) => signInLink(world, call),
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.loginApi,
      open: true,
      answer: (call, { world, sessions }) => {
        const fields = fieldsOf(call.body);
        if (fields['notificationId']) return homeLogin(world, sessions, fields);
        const person = world.findAccount(fields['username']);
        if (!person || !isOwnIdentityToken(world, person, call)) return wrongCredentials;
        const problem = limitGuesses(world, person, () =>
          hasValidCredentials(world, person, fields) ? undefined : wrongCredentials.message,
        );
        // The message doubles as a marker. If it comes back from limitGuesses, the credentials
        // were wrong and the full answer with its code goes out; another text is about the limit
        // itself and is passed on as it is.
        if (problem === wrongCredentials.message) return wrongCredentials;
        if (problem) return { status: AppConstants.statusFailure, message: problem };
        // Asked after the credentials, so the state of an account is told only to someone who got
        // those right, and before the code is used up, so a refused sign-in leaves the code good
        // for another try.
        const refusal = accountRefusal(person);
        if (refusal) return refusal;
        useUpCode(world, fields['sessionId']);
        // The record is built before the next two lines change the person, so it is made from
        // isFirstLogin and lastLoginAt as they were before those changes.
        const record = userRecord(world, person, sessions.open(person).token);
        person.isFirstLogin = false;
        person.lastLoginAt = nowInSeconds();
        // Where no move takes place this is undefined or false, and spreading either adds nothing.
        // The client thus gets idmMigrated and ssoId only with the sign-in that made the move.
        const moved = person.identity?.id === '' && moveToIdentityService(person.identity);
        return { ...record, ...moved, updateAvailable: isUpdateAvailable(world, call) };
      },
    },
  ],
};

/** The password may come as it is or, as an access key, in Base64. */
function hasValidCredentials(
  world: World,
  person: Person,
  fields: Record<string, unknown>,
): boolean {
  const accessKey = Buffer.from(String(fields['accessKey'] ?? ''), 'base64').toString('utf8');
  const isPasswordRight = [fields['password'], accessKey].includes(person.password);
  // Only a check: the code is used up by the caller, once the account is accepted too.
  const hasCode = isCodeRight(world, person, fields['sessionId'], fields['otp']);
  // "also" asks for both proofs and "instead" for either one. Without such a setting the password
  // alone decides, even if a right code came along.
  switch (person.oneTimeCode) {
    case 'also':
      return isPasswordRight && hasCode;
    case 'instead':
      return isPasswordRight || hasCode;
    default:
      return isPasswordRight;
  }
}

/** A token of the identity service, where the client sends one, has to be this person's. */
function isOwnIdentityToken(world: World, { id }: Person, { headers }: Call): boolean {
  const token = headers['authentication-token'];
  // No token at all is fine. One that is not found gives undefined, which equals no id, and so is
  // refused like somebody else's.
  return !token || world.identity.find('access', token)?.personId === id;
}

/** It gets to know the password with this sign-in. */
function moveToIdentityService(identity: IdentityAccount) {
  // Written into the person's own identity object, so the new id outlasts this answer.
  identity.id = randomUUID();
  return { idmMigrated: true, ssoId: identity.id };
}
