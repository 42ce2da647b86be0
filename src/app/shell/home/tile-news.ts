import { DocumentCounts, FormCounts } from '../../core/state/shared-events';

/** One short phrase on a tile: a translation key and the number in it. */
export interface News {
  text: string;
  count?: number;
  /** Somebody has to do something about these, so they stand out. */
  isWaiting?: boolean;
}

/** What is known so far; a count is missing until it has arrived. */
export interface Counts {
  unreadMessages?: number;
  forms?: FormCounts;
  documents?: DocumentCounts;
}

/** What the tiles have to say, by tile id. A tile whose numbers are still to come is missing. */
export function tileNews(counts: Counts): Readonly<Record<string, readonly News[] | undefined>> {
  const { unreadMessages: unread, forms, documents } = counts;
  return {
    'message-center':
      unread === undefined
        ? undefined
        : unread > 0
          ? [{ text: 'LABELS.COUNT_UNREAD', count: unread, isWaiting: true }]
          : [{ text: 'LABELS.NOTHING_UNREAD' }],
    'form-center':
      forms && work(forms.pending, forms.pending + forms.completed + forms.archived + forms.draft),
    'doc-center':
      documents &&
      work(
        documents.totalPendingCount,
        documents.totalPendingCount + documents.totalSignedCount + documents.totalArchiveCount,
      ),
  };
}

function work(pending: number, total: number): News[] {
  if (total <= 0) return [{ text: 'LABELS.NONE_YET' }];
  const all = { text: 'LABELS.COUNT_IN_ALL', count: total };
  return pending > 0
    ? [{ text: 'LABELS.COUNT_PENDING', count: pending, isWaiting: true }, all]
    : [all];
}
