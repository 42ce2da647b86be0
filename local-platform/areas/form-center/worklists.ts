/*
 * Lists the forms that a user keeps as pending, completed, archived or draft, or looks up a single
 * sending by its id. A page is built in a fixed order: pick the list, filter by site and period,
 * search, sort, cut, and only then make rows, so that offset and limit count matching forms. Which
 * list a form is in is decided per user by `worklistOf`, and a form for which it gives nothing
 * isn't shown.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { idsIn } from '../../server/incoming';
import { Refusal, type Route, type SignedInCall } from '../../server/route';
import { isInPeriod } from '../../world/clock';
import type { Person } from '../../world/people';
import { displayName } from '../../world/user-record';
import type { World } from '../../world/world';
import { nameOfForm, worklistOf, type FormEntry, type Worklist } from '../forms/entries';
import { worklistRow } from './worklist-row';

type Query = SignedInCall['query'];

/**
 * The order matters when a query sets several of these to "true": the first one here wins.
 */
const worklists: Worklist[] = ['pending', 'completed', 'archived', 'draft'];

export const worklistRoutes: Route[] = [
  {
    method: 'GET',
    endpoint: ApiEndpoints.getMyFormWorklist,
    answer: ({ user, query }, { world }) => ({
      response: query['sendId']
        ? bySendId(world, user, Number(query['sendId']))
        : page(
            world,
            user,
            query,
            ({ state, senderId }) => state !== 'draft' || senderId === user.id,
          ),
    }),
  },
  {
    // This one also has the drafts that colleagues share.
    method: 'GET',
    endpoint: ApiEndpoints.getAllTaggedForms,
    answer: ({ user, query }, { world }) => ({ response: page(world, user, query, () => true) }),
  },
];

/** With the form's own status, whichever list the user keeps it in. */
function bySendId(world: World, user: Person, sendId: number) {
  // A reminder has its own id, so it is translated first: with a reminder 3005 of form 2001, both
  // 3005 and 2001 find form 2001.
  const id = world.formReminders.find((one) => one.id === sendId)?.entryId ?? sendId;
  return world.forms
    .filter((form) => form.id === id && worklistOf(world, form, user))
    .map((form) => worklistRow(world, form, user, form.state));
}

function page(world: World, user: Person, query: Query, isListed: (form: FormEntry) => boolean) {
  const worklist = worklists.find((name) => query[name] === 'true');
  if (!worklist) throw new Refusal(422, 'No worklist was named.');
  const timeOf = (form: FormEntry) => orderingTime(form, user, query['orderData']);
  const direction = query['orderby'] === AppConstants.sortOrderAsc ? 1 : -1;
  // A missing, unreadable or negative offset starts at the first form.
  const offset = Math.max(Number(query['offset']) || 0, 0);
  // Sorting works on the filtered copy, so `world.forms` keeps its order. Forms with equal times
  // go by id, which keeps pages stable between requests. A limit that is missing or 0 falls back
  // to the constant.
  return world.forms
    .filter((form) => worklistOf(world, form, user) === worklist && isListed(form))
    .filter(
      (form) =>
        isAtSites(form, user, query) && isInPeriod(timeOf(form), query.startDate, query.endDate),
    )
    .filter((form) => matchesSearch(world, form, query))
    .sort((a, b) => direction * (timeOf(a) - timeOf(b) || a.id - b.id))
    .slice(offset, offset + (Number(query['limit']) || AppConstants.offset))
    .map((form) => worklistRow(world, form, user, worklist));
}

/** The date filter goes by the same time as the order. */
function orderingTime(form: FormEntry, user: Person, orderData?: string): number {
  const { deletedOn, modifiedOn } = AppConstants.orderData;
  if (orderData === modifiedOn) return form.updatedAt;
  const archivedAt = form.cancellation?.at ?? form.archivedAt[user.id];
  // A form that was neither cancelled nor archived by this user has no such time and goes by when
  // it was sent.
  return (orderData === deletedOn && archivedAt) || form.sentAt;
}

/** Who asks for all their sites also gets what reached them from elsewhere. */
function isAtSites({ siteId }: FormEntry, user: Person, { siteIds = '' }: Query): boolean {
  const sites = idsIn(siteIds);
  // No sites in the query means no filter. A user of sites 1 and 2 who asks for both also sees a
  // form of site 3; one who asks for site 1 alone doesn't.
  return sites.includes(siteId) || user.siteIds.every((id) => sites.includes(id)) || !sites.length;
}

function matchesSearch(world: World, form: FormEntry, { searchText = '' }: Query): boolean {
  // A missing patient becomes an empty array, which `flat` removes before the ids are looked up.
  const people = [form.senderId, form.recipientId, form.patientId ?? []].flat();
  const known = people
    .map((id) => world.person(id))
    .flatMap((person) => [displayName(person), person.mrn ?? ''])
    .concat(nameOfForm(world, form))
    .join(' ')
    .toLowerCase();
  // Each word may match anywhere, so a surname and a word from the form's name work together in
  // any order. An empty search gives one empty word, which matches every form.
  return searchText
    .toLowerCase()
    .split(/\s+/)
    .every((word) => known.includes(word));
}
