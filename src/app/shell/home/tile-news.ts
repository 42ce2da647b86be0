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
  /** Forms wait for patients; the staff who sent them have only their own drafts to finish. */
  isPatient?: boolean;
  unreadMessages?: number;
  forms?: FormCounts;
  documents?: DocumentCounts;
}

/** What the tiles have to say, by tile id. A tile whose numbers are still to come is missing. */
export function tileNews(counts: Counts): Readonly<Record<string, readonly News[] | undefined>> {
  const { isPatient, unreadMessages: unread, forms, documents } = counts;
  return {
    'message-center':
      unread === undefined
        ? undefined
        : unread > 0
          ? [{ text: 'LABELS.COUNT_UNREAD', count: unread, isWaiting: true }]
          : [{ text: 'LABELS.NOTHING_UNREAD' }],
    'form-center': forms && formNews(forms, isPatient),
    'doc-center':
      documents &&
      work(
        documents.totalPendingCount,
        documents.totalPendingCount + documents.totalSignedCount + documents.totalArchiveCount,
      ),
  };
}

function formNews(forms: FormCounts, isPatient = false): News[] {
  const { pending, draft } = forms;
  const total = pending + forms.completed + forms.archived + draft;
  if (total <= 0) return [{ text: 'LABELS.NONE_YET' }];
  const news: News[] = isPatient
    ? [{ text: 'LABELS.COUNT_FOR_YOU', count: pending + draft, isWaiting: true }]
    : [
        { text: 'LABELS.COUNT_IN_DRAFT', count: draft, isWaiting: true },
        { text: 'LABELS.COUNT_FOR_OTHERS', count: pending },
      ];
  return [...news.filter(({ count }) => count), { text: 'LABELS.COUNT_IN_ALL', count: total }];
}

function work(pending: number, total: number): News[] {
  if (total <= 0) return [{ text: 'LABELS.NONE_YET' }];
  const all = { text: 'LABELS.COUNT_IN_ALL', count: total };
  return pending > 0
    ? [{ text: 'LABELS.COUNT_PENDING', count: pending, isWaiting: true }, all]
    : [all];
}
