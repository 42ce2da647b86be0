/*
 * Turns materials and deliveries into rows that have no actions. Both functions pass their lines
 * in drawing order to `rowLines`, which drops false and empty ones, so a missing field leaves no
 * gap. Only deliveries depend on the viewer.
 */
import { isPresent } from '../../core/helpers/blank';
import type { DateInput } from '../../core/helpers/read-date';
import { shortDateTime } from '../pipes/short-date-time';
import type { ListViewer } from './list-viewer';
import type { DeliveryRecord, MaterialRecord } from './row-records';
import { RowView, Translate, isKnownDate, labelled, rowLines, textOf, timeOf } from './row-view';

export function materialRow(row: MaterialRecord, translate: Translate): RowView {
  // The order decides: `find` takes the first known date, so an `updatedOn` of "0000-00-00
  // 00:00:00" gives way to `createdOn`.
  const dates = [row.updatedOn, row.createdOn] as DateInput[];
  const changed = shortDateTime(dates.find(isKnownDate));
  return {
    lines: rowLines(
      { text: textOf(row.materialName), look: 'title accent' },
      { text: textOf(row.description) },
      isPresent(row.fromName) && { text: `${translate('LABELS.BY')}\u00a0${row.fromName}` },
      isPresent(changed) && { text: `${translate('LABELS.ON')}\u00a0${changed}` },
    ),
    isBright: true,
    hasChevron: false,
    actions: [],
    keepsRoom: false,
  };
}

export function deliveryRow(
  row: DeliveryRecord,
  viewer: ListViewer,
  translate: Translate,
): RowView {
  // Left out for the patient group. Viewers who may act for several people get the first name in a
  // labelled line of its own instead.
  const forStaff = [row.firstname, row.mrn, row.branch].map((value) => ({ text: textOf(value) }));
  return {
    lines: rowLines(
      { text: textOf(row.courierTicketNumber), look: 'title' },
      { text: textOf(row.courierStatus), look: 'strong' },
      { text: textOf(row.messageText) },
      ...(viewer.isInPatientGroup ? [] : forStaff),
      viewer.mayActForSeveral && {
        text: labelled(translate('GENERAL.PATIENT'), row.firstname),
      },
    ),
    time: timeOf(row.courierDateTime),
    // A bare date beside "Scheduled" reads as the day on which it comes.
    timeLabel: translate('LABELS.UPDATED'),
    isBright: false,
    isPlain: true,
    hasChevron: true,
    actions: [],
    keepsRoom: false,
  };
}
