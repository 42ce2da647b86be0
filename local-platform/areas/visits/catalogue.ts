// What a visit can be planned with: types, locations and their chairs, and therapies.
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { VisitType } from '../../../src/app/core/constants/visit-schedule-constants';
import type { PagedSearch } from '../../../src/app/schedule-center/visit.records';
import { Refusal, type Route } from '../../server/route';
import type { World } from '../../world/world';

/**
 * What the shared routes rely on: look-ups go by `id`, and searches filter by `status`.
 */
interface Entry {
  id: number;
  /** 1 while it is in use, else 0. */
  status: number;
}

/**
 * Adds the lists to the type of the world only. They hold nothing until `seedCatalogue` has run.
 */
declare module '../../world/world' {
  interface World {
    visitLocations: (Entry & { locationName: string; address: string; siteId: number })[];
    visitChairs: (Entry & { chairName: string; visitLocationId: number })[];
    therapyTypes: (Entry & { therapyTypeName: string; siteIds: number[] })[];
    /** `duration` is in minutes. */
    therapies: (Entry & { therapyName: string; therapyTypeId: number; duration: number })[];
  }
}

/** What a demo visit is for where no infusion is given: the form asks for a therapy. */
export const nursingCare = { therapyTypeId: 655, therapyId: 666 };

export const visitTypes = [
  { id: VisitType.Home, name: 'Home' },
  { id: VisitType.AIC, name: VisitType.aicText },
  { id: VisitType.Facility, name: 'Facility' },
].map((type) => ({ ...type, visitType: type.id }));

/**
 * Needs `world.sites` to be filled first, as the therapy types take their site ids from it. It
 * replaces the lists as a whole.
 */
export function seedCatalogue(world: World): void {
  const location = (id: number, locationName: string, address: string, siteId: number) => ({
    ...{ id, locationName, address, siteId },
    status: 1,
  });
  world.visitLocations = [
    location(601, 'Harbour Street Infusion Suite', '12 Harbour Street, Larkfield, NY', 7),
    location(602, 'Eastgate Infusion Suite', '240 Eastgate Avenue, Larkfield, NY', 9),
    location(603, 'Millbrook Infusion Suite', '8 Mill Road, Millbrook, IL', 12),
    { ...location(604, 'Old Wharf Annex', '3 Wharf Lane, Larkfield, NY', 7), status: 0 },
  ];
  // Ids follow from the place of the location: the second one, 602, has place 1 and gets 610 + 10
  // + 1 = 621 up to 623. The closed annex, 604, gets no chairs.
  world.visitChairs = [601, 602, 603].flatMap((visitLocationId, place) =>
    [1, 2, 3].map((number) => ({
      id: 610 + place * 10 + number,
      chairName: `Chair ${number}`,
      visitLocationId,
      status: 1,
    })),
  );
  // The therapy types share this one array, so changing it through one of them changes it for the
  // others.
  const siteIds = world.sites.map(({ id }) => id);
  world.therapyTypes = [
    { id: 651, therapyTypeName: 'Anti-infective', siteIds, status: 1 },
    { id: 652, therapyTypeName: 'Immunoglobulin', siteIds, status: 1 },
    { id: 653, therapyTypeName: 'Hydration', siteIds, status: 1 },
    { id: 654, therapyTypeName: 'Chelation', siteIds, status: 0 },
    { id: 655, therapyTypeName: 'Nursing care', siteIds, status: 1 },
  ];
  world.therapies = [
    { id: 661, therapyName: 'Ceftriaxone 2 g', therapyTypeId: 651, duration: 30, status: 1 },
    { id: 662, therapyName: 'Vancomycin 1 g', therapyTypeId: 651, duration: 90, status: 1 },
    { id: 663, therapyName: 'IVIG 30 g', therapyTypeId: 652, duration: 240, status: 1 },
    { id: 664, therapyName: 'Saline 1 L', therapyTypeId: 653, duration: 120, status: 1 },
    { id: 665, therapyName: 'Gentamicin 80 mg', therapyTypeId: 651, duration: 60, status: 0 },
    { id: 666, therapyName: 'Nursing visit', therapyTypeId: 655, duration: 60, status: 1 },
  ];
}

/**
 * Compares as text, because ids from a path or a body may be strings: "601" finds 601.
 */
export function byId<Found extends { id: unknown }>(list: Found[], id: unknown): Found | undefined {
  return list.find((one) => String(one.id) === String(id));
}

/**
 * Clients may wrap the pattern in percent signs; "%Har%" becomes "har" and is found anywhere in
 * the name. An empty or absent pattern matches every name.
 */
function matches(name: string, pattern = ''): boolean {
  return name.toLowerCase().includes(pattern.replaceAll('%', '').trim().toLowerCase());
}

/** No site means all of them. */
function isAt(siteIds: number[], wanted: readonly unknown[] = []): boolean {
  // Takes one id or a list, as text or numbers. Zero, empty text and what isn't a number drop out,
  // so [''] counts as no site and matches everything.
  const ids = [wanted].flat().map(Number).filter(Boolean);
  return !ids.length || ids.some((id) => siteIds.includes(id));
}

/**
 * Returns all matches, whatever their status; `searchRoute` filters by status and cuts the page.
 */
type Find = (world: World, search: Partial<PagedSearch>) => Entry[];

function searchRoute(endpoint: string, find: Find): Route {
  return {
    method: 'POST',
    endpoint,
    answer: ({ body, params, query }, { world }) => {
      // Path parameters win over fields of the same name in the body.
      const search = { ...(body as Partial<PagedSearch>), ...params };
      // Only the query counts for this field. Without it the therapy search compares with NaN and
      // finds nothing.
      search.therapyTypeId = query['therapyTypeId'];
      // Pages count from 0, and a negative status means entries of either status.
      const { currentPage = 0, rowsPerPage = 20, status = -1 } = search;
      const found = find(world, search).filter((one) => status < 0 || one.status === status);
      // Page 1 of 20 rows ends at 40 and takes rows 20 to 39. With exactly 40 found, it is already
      // the last page.
      const end = (currentPage + 1) * rowsPerPage;
      return { content: found.slice(end - rowsPerPage, end), last: end >= found.length };
    },
  };
}

/**
 * Ignores the status, so a visit planned with an entry that has since gone out of use can still
 * show its name.
 */
function lookUpRoute(endpoint: string, listOf: (world: World) => Entry[]): Route {
  return {
    method: 'GET',
    endpoint,
    answer: ({ params }, { world }) => {
      const found = byId(listOf(world), params['id']);
      if (!found) throw new Refusal(404, 'Not found.');
      return found;
    },
  };
}

/**
 * A chair search needs its location, since a missing one becomes NaN and matches no chair, whereas
 * a location search without sites returns those of all sites.
 */
export const catalogueRoutes: Route[] = [
  {
    method: 'GET',
    server: 'visits',
    endpoint: ApiEndpoints.visitTypes,
    answer: () => ({ success: true, data: visitTypes }),
  },
  searchRoute(ApiEndpoints.visitLocationLookup, (world, { siteIds, searchString }) =>
    world.visitLocations.filter(
      (one) => isAt([one.siteId], siteIds) && matches(one.locationName, searchString),
    ),
  ),
  searchRoute(ApiEndpoints.visitChairLookup, (world, { visitLocationId, searchString }) =>
    world.visitChairs.filter(
      (one) =>
        one.visitLocationId === Number(visitLocationId) && matches(one.chairName, searchString),
    ),
  ),
  searchRoute(ApiEndpoints.therapyTypesEndpoint, (world, { searchParams = {} }) =>
    world.therapyTypes.filter(
      (one) =>
        isAt(one.siteIds, searchParams.siteIds) &&
        matches(one.therapyTypeName, searchParams.therapyTypeName),
    ),
  ),
  searchRoute(ApiEndpoints.therapiesEndpoint, (world, { therapyTypeId, searchParams = {} }) =>
    world.therapies.filter(
      (one) =>
        one.therapyTypeId === Number(therapyTypeId) &&
        matches(one.therapyName, searchParams.therapyName),
    ),
  ),
  lookUpRoute(ApiEndpoints.getVisitLocation, (world) => world.visitLocations),
  lookUpRoute(ApiEndpoints.getVisitChair, (world) => world.visitChairs),
  lookUpRoute(ApiEndpoints.visitTherapyTypeByIdEndpoint, (world) => world.therapyTypes),
  lookUpRoute(ApiEndpoints.visitTherapyByIdEndpoint, (world) => world.therapies),
];
