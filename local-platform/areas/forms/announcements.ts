import { randomBytes } from 'node:crypto';

import { RoutePaths } from '../../../src/app/core/constants/route-paths';
import { SocketEvents } from '../../../src/app/core/constants/socket-events';
import type { Platform } from '../../platform';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { fillersOf, nameOfForm, type FormEntry } from './entries';

/** What a link in a mail opens: the form to fill, or the copy of the completed one. */
export interface FormLink {
  kind: 'fill' | 'copy';
  /** Of `world.forms`. */
  entryId: number;
  personId: number;
}

declare module '../../world/world' {
  interface World {
    /** By their tokens. */
    formLinks: Map<string, FormLink>;
  }
}

/** Makes the apps of sender and recipient count and list their forms again. */
export function announceForm({ world, sockets }: Platform, form: FormEntry): void {
  const told = [
    world.person(form.senderId),
    ...(form.state === 'draft' ? [] : fillersOf(world, form)),
  ];
  new Set(told).forEach((person) => sockets.send(person, SocketEvents.formPolling, {}));
}

export function mailFormLink(world: World, form: FormEntry, isReminder = false): void {
  const recipient = world.person(form.recipientId);
  const name = nameOfForm(world, form);
  const link = linkTo(world, 'fill', form, recipient);
  world.mailbox.notify(
    recipient,
    isReminder ? `Reminder: ${name}` : name,
    `${displayName(world.person(form.senderId))} asks you to fill in a form: ${link}`,
  );
}

export function mailCompletedCopies(world: World, form: FormEntry): void {
  for (const person of form.copyRecipientIds.map((id) => world.person(id))) {
    const link = linkTo(world, 'copy', form, person);
    world.mailbox.notify(
      person,
      `Completed: ${nameOfForm(world, form)}`,
      `Your copy of the completed form is ready: ${link}`,
    );
  }
}

function linkTo(world: World, kind: FormLink['kind'], form: FormEntry, person: Person): string {
  const token = [{ typ: 'link' }, { isCampaign: 0 }]
    .map((part) => Buffer.from(JSON.stringify(part)))
    .concat(randomBytes(24))
    .map((part) => part.toString('base64url'))
    .join('.');
  world.formLinks.set(token, { kind, entryId: form.id, personId: person.id });
  const path = kind === 'fill' ? RoutePaths.applessURLPathForm : RoutePaths.applessURLPathDownload;
  return world.links.to('app', path, { token });
}
