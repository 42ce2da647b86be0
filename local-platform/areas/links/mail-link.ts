import { randomUUID } from 'node:crypto';

import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ConfigKeys } from '../../../src/app/core/constants/config-keys';
import { RoutePaths } from '../../../src/app/core/constants/route-paths';
import { Refusal } from '../../server/route';
import { nowInSeconds } from '../../world/clock';
import { channelOf, type Mail } from '../../world/mailbox';
import { isInPatientGroup } from '../../world/patient-access';
import { nameFor } from '../../world/names';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';

const paths = {
  forms: RoutePaths.applessURLPathForm,
  document: RoutePaths.applessURLPathDoc,
  message: RoutePaths.applessURLPathMessage,
  download: RoutePaths.applessURLPathDownload,
  'user-consent': RoutePaths.appLessUserConsent,
  'visit-view': RoutePaths.applessURLPathVisitView,
} as const;

export type Flow = keyof typeof paths;

export interface LinkedItem {
  flow: Flow;
  /** Of the form, request, room or patient, or the key of the visit. */
  itemId: number | string;
  /** What a download is of. */
  source?: 'form' | 'document';
  /** Of a request to a contact: which address it is for. */
  address?: string;
}

/** What the servers keep under the id in a home link. */
export interface HomeLink {
  personId: number;
  channel: Mail['channel'];
  validUntil: number;
  /** Opens at once after the login. */
  item?: LinkedItem;
}

declare module '../../world/world' {
  interface World {
    homeLinks: Map<string, HomeLink>;
  }
}

/** That of the person's own site before the clinic's. */
export function settingFor(world: World, { siteIds }: Person, key: ConfigKeys): string {
  const site = world.sites.find(({ id }) => id === siteIds[0]);
  return site?.config?.[key] || world.tenant.config[key] || '';
}

export function hasHome(world: World, person: Person): boolean {
  return (
    isInPatientGroup(person) && !!Number(settingFor(world, person, ConfigKeys.enableApplessHome))
  );
}

function secondsValid(world: World, person: Person): number {
  const days = settingFor(world, person, ConfigKeys.magiclinkVerificationTokenExpirationTime);
  return (Number(days) || AppConstants.magiclinkTokenExpiryTime) * 86_400;
}

export function itemLink(world: World, person: Person, item: LinkedItem): string {
  const channel = channelOf(person) ?? 'email';
  const token = world.linkTokens.sign(
    { ...item, userId: person.id, channel },
    secondsValid(world, person),
  );
  const mode = item.flow === 'message' && { notificationMode: channel };
  return world.links.to('app', paths[item.flow], { token, ...mode });
}

export function homeLink(world: World, person: Person, item?: LinkedItem): string {
  const id = randomUUID();
  world.homeLinks.set(id, {
    personId: person.id,
    channel: channelOf(person) ?? 'email',
    validUntil: nowInSeconds() + secondsValid(world, person),
    item,
  });
  return world.links.to('app', item ? paths[item.flow] : RoutePaths.appLess, { id });
}

/** For a sender who would be told that a link is on its way. */
export function refuseIfUnsubscribed(world: World, person: Person, reader: Person): void {
  if (channelOf(person)) return;
  const name = nameFor(world, person, reader);
  throw new Refusal(409, `${name} gets no e-mails or text messages from us, so no link was sent.`);
}

/** Sends the link to one item, and that to the home page where it lists such items. */
export function mailLink(
  world: World,
  person: Person,
  { subject, text, ...item }: LinkedItem & { subject: string; text: string },
): void {
  const isListed = ['forms', 'document', 'message'].includes(item.flow) && hasHome(world, person);
  const home = isListed ? `\n\nAll that is waiting for you: ${homeLink(world, person)}` : '';
  world.mailbox.notify(person, subject, `${text}: ${itemLink(world, person, item)}${home}`);
}
