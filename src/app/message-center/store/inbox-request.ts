/*
 * Turns a list query into the request body and fills each field left out, so that `{}` asks for
 * the first page of unarchived threads with no tag, flag or priority.
 */
import { getFilterDateRange } from '../../core/helpers/filter-date-range';
import { InboxListQuery } from './inbox.records';

/** The body of the list request. Pages count from 0 in the app and from 1 on the wire. */
export function inboxRequest(query: InboxListQuery, selectedSites: readonly number[]) {
  const { startDate, endDate } = getFilterDateRange(
    query.selectedDateOptions,
    query.dateRange ?? undefined,
  );
  // `pageCount` 2 goes out as page 3. An empty `siteIds` falls back to `selectedSites` just like a
  // missing one.
  return {
    archived: query.archived ?? false,
    page: (query.pageCount ?? 0) + 1,
    filter: {
      tagIds: query.filterTags ?? [],
      flagId: query.flagValue ?? 0,
      priority: query.priorityValue ?? 0,
      mention: query.mentionUsers ?? false,
      unread: query.unread ?? false,
      dateRange: { start: startDate, end: endDate },
      searchKeyword: query.searchKeyword ?? '',
      siteIds: query.siteIds?.length ? query.siteIds : selectedSites,
      chatThreadTypes: query.chatThreadTypes ?? [],
    },
  };
}
