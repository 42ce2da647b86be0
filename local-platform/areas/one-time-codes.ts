import { randomInt, randomUUID } from 'node:crypto';

import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import type { Area } from '../area';
import { fieldsOf } from '../server/incoming';
import { Refusal } from '../server/route';
import { emailOf, type Mail } from '../world/mailbox';
import type { Person } from '../world/people';
import type { World } from '../world/world';
import { masked } from './links/guest-record';

const secondsValid = 300;

/** Codes that let people sign in, sent to them by mail. */
export const oneTimeCodes: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.otpEnabledEndpoint,
      open: true,
      answer: ({ params }, { world }) => {
        const person = world.findAccount(params['username']);
        const twoFaEnabled = person?.oneTimeCode === 'also';
        return {
          otpEnabled: person?.oneTimeCode === 'instead',
          twoFaEnabled,
          // Who needs a code in any case gets it without asking.
          otpResponse: person && twoFaEnabled ? sendCode(world, person) : null,
        };
      },
    },
    {
      method: 'POST',
      endpoint: ApiEndpoints.sendOtpEndpoint,
      open: true,
      answer: ({ body }, { world }) => sendCode(world, receiver(world, body)),
    },
    {
      method: 'PUT',
      endpoint: ApiEndpoints.reSendOtpEndpoint,
      open: true,
      answer: ({ body }, { world }) => {
        const person = receiver(world, body);
        const { sessionId } = fieldsOf(body);
        if (!world.codes.delete(String(sessionId))) {
          throw new Refusal(400, 'This code was never sent. Please ask for a new one.');
        }
        return sendCode(world, person);
      },
    },
  ],
};

function receiver(world: World, body: unknown): Person {
  const person = world.findAccount(fieldsOf(body)['username']);
  if (!person?.oneTimeCode) {
    throw new Refusal(400, 'No code can be sent to this user name.');
  }
  return person;
}

/** Also to those who want no notifications. */
export function sendCode(world: World, person: Person, channel: Mail['channel'] = 'email') {
  const sessionId = randomUUID();
  const code = String(randomInt(1_000_000)).padStart(6, '0');
  world.codes.set(sessionId, {
    personId: person.id,
    code,
    validUntil: Date.now() + secondsValid * 1000,
  });
  const text = `Your code for signing in is ${code}.`;
  const address = channel === 'email' ? emailOf(person) : '';
  const to = address || (person.mobile ?? '');
  if (address) world.mailbox.email(to, 'Your code', text);
  else world.mailbox.sms(to, text);
  return {
    sessionId,
    // Whoever typed the user name may be a stranger, and learns no address from it.
    message: `We have sent a code to ${to === person.username ? to : masked(to)}.`,
    otpExpiryTime: secondsValid,
  };
}

/** In time, and only for whom it was sent to. It stays until the person is let in. */
export function isCodeRight(
  world: World,
  person: Person,
  sessionId: unknown,
  code: unknown,
): boolean {
  const sent = world.codes.get(String(sessionId));
  return sent?.personId === person.id && sent.code === code && sent.validUntil > Date.now();
}

/** A code works once. */
export function useUpCode({ codes }: World, sessionId: unknown): void {
  codes.delete(String(sessionId));
}
