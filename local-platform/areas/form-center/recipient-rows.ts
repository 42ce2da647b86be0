import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { emailOf } from '../../world/mailbox';
import { phoneOf, type Person } from '../../world/people';
import type { World } from '../../world/world';
import { findDefinition } from '../forms/definitions';
import { mayReceive } from './rights';

type Query = Record<string, string | undefined>;

/** Narrows a user search that names a form's tag to those who can get that form. */
export function isFormRecipient(world: World, user: Person, person: Person, query: Query): boolean {
  const definition = formSearchedFor(world, query);
  return !definition || mayReceive(definition, user, person);
}

export function formSearchedFor(world: World, { formRecipients, tagsId }: Query) {
  return formRecipients === AppConstants.formRecipients ? findDefinition(world, tagsId) : undefined;
}

/** By these the sender's app decides whether a form can go out as a link. */
export function linkFields(person: Person) {
  const wants = (channel: 'email' | 'sms') => (person.optedOutOf?.includes(channel) ? '0' : '1');
  return {
    email: emailOf(person),
    ...phoneOf(person),
    enable_email_notifications: wants('email'),
    enable_sms_notifications: wants('sms'),
    emailVerificationStatus: emailOf(person) ? '1' : '0',
    mobVerificationStatus: person.mobile ? '1' : '0',
  };
}
