import { type FieldRules, mergeRecord, whatArrived } from '../../core/helpers/merge-record';
import type { FieldNames } from '../../core/ui/concurrent-changes';
import type { Translate } from '../rules/visit-news';
import type { ShownVisit } from './view-rules';
import { type VisitDraft, draftOf } from './visit-draft';
import { dateAndTime } from './visit-facts';

// A draft, and a visit that others have changed since the draft was begun.

const rules: FieldRules<VisitDraft> = {
  together: [
    ['start', 'end', 'locationTimeZone', 'isRescheduled'],
    ['staffStatus', 'staffReasonForCancel'],
    ['patientStatus', 'patientReasonForCancel', 'patientOptions'],
    ['actualStartDate', 'actualStartTime', 'actualEndTime'],
  ],
  toCompare: (draft, field) => (field === 'patientOptions' ? undefined : draft[field]),
};

/** The visit as it is now, with what the user has put in. */
export function withInput(before: ShownVisit, draft: VisitDraft, now: ShownVisit): VisitDraft {
  return mergeRecord(draftOf(before), draft, draftOf(now), rules).record;
}

/**
 * The fields in which that would undo a change of somebody else.
 * @param sent what an earlier save has sent, whose answer may have been lost
 */
export function undoneBy(
  before: ShownVisit,
  draft: VisitDraft,
  now: ShownVisit,
  sent: Partial<VisitDraft> = {},
) {
  const latest = draftOf(now);
  const known = { ...draftOf(before), ...whatArrived(sent, latest, rules) };
  return mergeRecord(known, draft, latest, rules).undone;
}

/** The statuses have news of their own. */
export const draftNames: FieldNames<VisitDraft> = {
  labels: {
    eventVisitTitle: 'LABELS.VISIT_TITLE',
    visitAddress: 'LABELS.VISIT_ADDRESS',
    visitationDetails: 'LABELS.VISIT_DETAILS',
    additionalDetails: 'LABELS.ADDITIONAL_DETAILS',
    start: 'LABELS.START_DATE',
    end: 'LABELS.END_DATE',
  },
  shown: (draft, field) =>
    field === 'start' || field === 'end' ? dateAndTime(draft[field]) : String(draft[field]),
};

export function movedNews(before: ShownVisit, now: ShownVisit, translate: Translate): string[] {
  const timesOf = ({ record, start, end }: ShownVisit) =>
    [start, end, record.locationTimeZone].join();
  if (timesOf(before) === timesOf(now)) return [];
  const [start, end] = [now.start, now.end].map(dateAndTime);
  return [translate('MESSAGES.VISIT_HAS_MOVED', { start, end })];
}
