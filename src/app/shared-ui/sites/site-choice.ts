import { storageKeys } from '../../core/constants/storage-keys';
import { parseJson } from '../../core/helpers/json';
import { UserSite } from '../../core/state/user-data';
import { getLocalItem } from '../../core/storage/web-storage';

/** Pages and stores hold ids as numbers or as texts; here they are numbers, each of them once. */
export function toSiteIds(ids: readonly (number | string)[]): number[] {
  return [...new Set(ids.map(Number))];
}

export function searchSites(sites: readonly UserSite[], text: string): readonly UserSite[] {
  const wanted = text.toUpperCase();
  return sites.filter(({ name }) => (name ?? '').toUpperCase().includes(wanted));
}

/** The first two sites by name and how many more there are: "Eastgate, Harbour Street, ...(3)". */
export function nameSites(ids: readonly number[], sites: readonly UserSite[]): string {
  const names = ids
    .map((chosen) => sites.find(({ id }) => Number(id) === chosen)?.name)
    .filter((name) => !!name);
  const others = names.length - 2;
  return [...names.slice(0, 2), ...(others > 0 ? [`...(${others})`] : [])].join(', ');
}

/** The sites that the user has chosen as usual, unless what is stored is no list. */
export function readSiteList(stored: string | null): number[] | undefined {
  const ids = parseJson(stored ?? '');
  return Array.isArray(ids) ? toSiteIds(ids) : undefined;
}

/** An empty list is no choice: it is what a profile without the site selector saves. */
export function storedSiteIds(): number[] | undefined {
  const ids = readSiteList(getLocalItem(storageKeys.selectedSites));
  return ids?.length ? ids : undefined;
}
