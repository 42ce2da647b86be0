/*
 * Shows people the courier deliveries they may see, as a searchable list with one row per delivery
 * and as the history of a single ticket. Both routes start from `deliveriesOf`, which decides what
 * the user may see, turn deliveries and events into flat rows with `row`, and let `pageOf` sort
 * and cut them. The seed builds the deliveries with `demoDelivery`, whose newest-first events the
 * list depends on. Two further routes answer for the courier's own pages, to which the rows link.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import type { Area } from '../../area';
import type { Platform } from '../../platform';
import { choicePage } from '../../server/choice-page';
import type { Route, SignedInCall } from '../../server/route';
import { workdaysAgo } from '../../world/demo-time';
import { actsFor, demoAccounts, type Person } from '../../world/people';
import type { World } from '../../world/world';

interface CourierEvent {
  id: number;
  status: string;
  text: string;
  at: number;
}

interface Delivery {
  ticket: string;
  patientId: number;
  /** It has arrived, and its recipient has yet to sign for it. */
  awaitsSignature: boolean;
  /** Newest first. */
  events: CourierEvent[];
}

declare module '../../world/world' {
  interface World {
    deliveries: Delivery[];
  }
}

const delivered = 'DELIVERED';
/**
 * In the order a box passes through them. `demoDelivery` takes the first few, so a count of 2
 * means scheduled and packed, and only the full count reaches `delivered`.
 */
const stages = [
  ['SCHEDULED', 'The pharmacy has planned a box of {contents}.'],
  ['PACKED', 'Your {contents} are packed and checked by a pharmacist.'],
  ['IN TRANSIT', 'The courier has picked up your {contents}.'],
  [delivered, 'Your {contents} were handed over at the door.'],
];
/**
 * Picked by the remainder of the delivery number: 4130 % 4 is 2, the second entry of antibiotic
 * bags.
 */
const contents = [
  'antibiotic bags',
  'saline and heparin flushes',
  'antibiotic bags',
  'dressing kits',
];

export function demoDelivery(number: number, patientId: number, stageCount: number, age: number) {
  // The stage is the last digit of the event id, so 4130 gets 41300, 41301 and so on; ids stay
  // unique while there are at most ten stages. Stages lie an eighth of a workday apart: with three
  // of them and an age of 0, `workdaysAgo` gets 0.375, 0.25 and 0.125.
  const events = stages.slice(0, stageCount).map(([status, text], index) => ({
    id: number * 10 + index,
    status,
    text: text.replace('{contents}', contents[number % contents.length]),
    at: workdaysAgo(age + (stageCount - index) / 8),
  }));
  // Of the seeded deliveries only LF-4080 qualifies: it has all four stages and an age of exactly
  // 2.
  const awaitsSignature = stageCount === stages.length && age <= 2;
  return { ticket: `LF-${number}`, patientId, awaitsSignature, events: events.reverse() };
}

/** Staff see their sites' deliveries, everybody else their own and their patients'. */
function deliveriesOf(world: World, user: Person): Delivery[] {
  // One shared site is enough for staff. `list` and `details` both filter what this returns, so
  // neither can reach beyond it.
  return world.deliveries.filter(({ patientId }) =>
    user.group === AppConstants.staffGroupId
      ? world.person(patientId).siteIds.some((id) => user.siteIds.includes(id))
      : patientId === user.id || actsFor(user, { id: patientId }),
  );
}

function row(world: World, { ticket, patientId, awaitsSignature }: Delivery, event: CourierEvent) {
  const patient = world.person(patientId);
  const link = (page: string) => world.links.to('partner', `courier/${page}`, { ticket });
  return {
    id: event.id,
    courierTicketNumber: ticket,
    courierStatus: event.status,
    courierDateTime: event.at,
    courierTrackingNumber: ticket.replace('LF-', 'CX8830'),
    courierTrackingURL: encodeURIComponent(link('track')),
    signatureURL: awaitsSignature && event.status === delivered ? link('sign') : '',
    messageText: event.text,
    mrn: patient.mrn ?? '',
    firstname: patient.firstName,
    branch: world.sites.find(({ id }) => id === patient.siteIds[0])?.name ?? '',
  };
}

/**
 * The total counts the rows before the cut, so a client can tell how many pages there are. A
 * missing or zero limit falls back to the default, and any order but the descending one sorts
 * oldest first.
 */
function pageOf(rows: ReturnType<typeof row>[], query: Record<string, string>) {
  const direction = query['orderby'] === AppConstants.sortOrderDesc ? -1 : 1;
  const offset = Number(query['offset']) || 0;
  const limit = Number(query['limit']) || AppConstants.defaultLimit;
  const sorted = [...rows].sort((a, b) => direction * (a.courierDateTime - b.courierDateTime));
  return { deliveryData: sorted.slice(offset, offset + limit), totalCount: rows.length };
}

function list({ user, query }: SignedInCall, { world }: Platform) {
  const wantsDelivered = query['viewStatus'] === AppConstants.completed;
  const text = (query['searchText'] ?? '').trim().toLowerCase();
  // The newest event stands for the whole delivery, so each delivery needs at least one event.
  const rows = deliveriesOf(world, user)
    .map((delivery) => row(world, delivery, delivery.events[0]))
    .filter(({ courierStatus }) => (courierStatus === delivered) === wantsDelivered)
    .filter((one) =>
      [one.courierTicketNumber, one.courierStatus, one.firstname, one.mrn].some((value) =>
        value.toLowerCase().includes(text),
      ),
    );
  return pageOf(rows, query);
}

/**
 * Gives one row per event. A ticket the user may not see yields an empty page, just like an
 * unknown one.
 */
function details({ user, query }: SignedInCall, { world }: Platform) {
  const rows = deliveriesOf(world, user)
    .filter(({ ticket }) => ticket === query['selectedDeliveryTicket'])
    .flatMap((delivery) => delivery.events.map((event) => row(world, delivery, event)));
  return pageOf(rows, query);
}

function courierPage(page: string, title: string): Route {
  return {
    method: 'GET',
    server: 'partner',
    endpoint: `courier/${page}`,
    open: true,
    answer: ({ query }) =>
      choicePage(title, `This page stands in for the courier's own, for ${query['ticket']}.`, []),
  };
}

export const deliveries: Area = {
  seed(world) {
    const { patient, caregiver } = demoAccounts;
    const [lookedAfter] = world.person(caregiver).patientIds ?? [];
    const dozen = [...Array(12).keys()];
    // The first dozen is still under way: its stage counts are 3, 2 and then 1, with `Math.max`
    // keeping the later ones from having no event. The second dozen, LF-4080 down to LF-4069, is
    // delivered.
    world.deliveries = [
      ...dozen.map((index) =>
        demoDelivery(4130 - index, patient, Math.max(3 - index, 1), index / 4),
      ),
      ...dozen.map((index) => demoDelivery(4080 - index, patient, 4, 2 + index)),
      demoDelivery(4140, lookedAfter, 2, 0.1),
      demoDelivery(4090, lookedAfter, 4, 6),
    ];
  },
  routes: [
    { method: 'GET', endpoint: ApiEndpoints.getDeliveryListing, answer: list },
    { method: 'GET', endpoint: ApiEndpoints.getDeliveryDetails, answer: details },
    courierPage('track', 'Track your delivery'),
    courierPage('sign', 'Sign for your delivery'),
  ],
};
