import { AppConstants } from '../../core/constants/app-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { VisitType } from '../../core/constants/visit-schedule-constants';
import { isPresent } from '../../core/helpers/blank';
import type { Id } from '../../core/helpers/ids';
import type { AdvancedSelectOption } from '../../shared-ui/advanced-select/select-entries';
import type { VisitChair, VisitLocation } from '../visit.records';

export type Options = readonly AdvancedSelectOption[];

/** The calendar's filter as it is stored, one for each calendar type. */
export interface VisitFilterRecord {
  /** Ids and names of staff and partners, each joined by ", ". */
  clinicianId: string;
  clinicianName: string;
  schedules: Options;
  patientID: Id;
  mySites: Options;
  types: Options;
  patientName: string;
  title: string;
  /** One at most. */
  visitTypeLocation: readonly VisitLocation[];
  visitChair: readonly VisitChair[];
}

export function storeKey(calendarType: string | undefined): string {
  return calendarType === AppConstants.myVisit
    ? storageKeys.myVisitFilterKeys
    : storageKeys.allVisitFilterKeys;
}

function listOf<Entry>(value: unknown, fallback: readonly Entry[] = []): readonly Entry[] {
  if (Array.isArray(value)) return value as Entry[];
  // Earlier versions stored one location and one chair.
  return isPresent((value as { id?: Id } | null)?.id) ? [value as Entry] : fallback;
}

/** A whole filter from what was stored, which may be nothing, or damaged. */
export function readFilter(
  stored: Partial<Record<keyof VisitFilterRecord, unknown>> | null,
  sites: Options = [],
): VisitFilterRecord {
  const text = (value: unknown) => String(value ?? '');
  return {
    clinicianId: text(stored?.clinicianId),
    clinicianName: text(stored?.clinicianName),
    schedules: listOf<AdvancedSelectOption>(stored?.schedules, AppConstants.schedules),
    patientID: text(stored?.patientID),
    mySites: listOf(stored?.mySites, sites),
    types: listOf(stored?.types),
    patientName: text(stored?.patientName),
    title: text(stored?.title),
    visitTypeLocation: listOf(stored?.visitTypeLocation),
    visitChair: listOf(stored?.visitChair),
  };
}

export function selectedOf(options: Options): Options {
  return options.filter(({ selected }) => selected === true);
}

export function isApplied(filter: VisitFilterRecord): boolean {
  const choices = selectedOf([...filter.types, ...filter.mySites, ...filter.schedules]);
  const { patientID, clinicianId, title, visitTypeLocation, visitChair } = filter;
  return [patientID, clinicianId, title, choices, visitTypeLocation, visitChair].some(isPresent);
}

/** The filter's part of the list query. */
export function filterQuery(filter: VisitFilterRecord) {
  const ids = (entries: readonly { id: Id }[]) => entries.map(({ id }) => id).join(',');
  const type = ids(selectedOf(filter.types));
  // The filter hides location and chairs for these types, and no such visit has any.
  const hasChairs = type !== VisitType.Home && type !== VisitType.Facility;
  return {
    status: ids(selectedOf(filter.schedules)),
    type,
    title: filter.title,
    siteId: ids(selectedOf(filter.mySites)),
    staffId: filter.clinicianId,
    patientId: filter.patientID,
    visitTypeLocation: hasChairs ? ids(filter.visitTypeLocation) : '',
    visitChair: hasChairs ? ids(filter.visitChair) : '',
  };
}
