/*
 * Tells people about a form in two ways: a socket event without content that makes open apps
 * reload, and mails with a link to the form or to its completed copy. Nothing here changes the
 * form, so callers update it first.
 */
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import { forWhom } from '../../world/names';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { mailLink } from '../links/mail-link';
import { fillersOf, nameOfForm, type FormEntry } from './entries';

/** Makes the apps of sender and recipient count and list their forms again. */
export function announceForm({ world, sockets }: Platform, form: FormEntry): void {
  // A draft hasn't gone out yet, so only its sender hears of it.
  const told = [
    world.person(form.senderId),
    ...(form.state === 'draft' ? [] : fillersOf(world, form)),
  ];
  // The set gives one event to a sender who also fills in the form.
  new Set(told).forEach((person) => sockets.send(person, SocketEvents.formPolling, {}));
}

export function mailFormLink(world: World, form: FormEntry, isReminder = false): void {
  const name = nameOfForm(world, form);
  const recipient = world.person(form.recipientId);
  const whom = forWhom(world, recipient, form.patientId);
  // The link carries the form's own id, for a reminder as for the first mail.
  mailLink(world, recipient, {
    flow: 'forms',
    itemId: form.id,
    subject: isReminder ? `Reminder: ${name}` : name,
    text: `${displayName(world.person(form.senderId))} asks you to fill in a form${whom}`,
  });
}

export function mailCompletedCopies(world: World, form: FormEntry): void {
  for (const id of form.copyRecipientIds) {
    const reader = world.person(id);
    mailLink(world, reader, {
      flow: 'download',
      source: 'form',
      itemId: form.id,
      subject: `Completed: ${nameOfForm(world, form)}`,
      text: `Your copy of the completed form${forWhom(world, reader, form.patientId)} is ready`,
    });
  }
}
