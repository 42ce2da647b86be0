import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { haveSameMembers } from '../../core/helpers/lists';
import { InboxListQuery } from '../store/inbox.records';

/** What one of the two lists is narrowed to. */
export type InboxFilter = Required<Omit<InboxListQuery, 'pageCount'>>;

/** The part that the search bar's filter menu sets. */
export type ThreadFilter = Pick<
  InboxFilter,
  'filterTags' | 'priorityValue' | 'mentionUsers' | 'unread' | 'flagValue' | 'chatThreadTypes'
>;

export const noThreadFilter: ThreadFilter = {
  filterTags: [],
  priorityValue: 0,
  mentionUsers: false,
  unread: false,
  flagValue: 0,
  chatThreadTypes: [],
};

/** Whether the list is another one than the inbox that the rest of the app works with. */
export function isFilterApplied(filter: InboxFilter, usualSiteIds: readonly number[]): boolean {
  const hasOwnSites = filter.siteIds.length > 0 && !haveSameMembers(filter.siteIds, usualSiteIds);
  return filter.archived || hasOwnSites || isNarrowed(filter);
}

/** Whether somebody who comes back to the list may wonder where their threads are. */
export function hidesThreads(filter: InboxFilter): boolean {
  return isNarrowed(filter) || filter.chatThreadTypes.length > 0;
}

function isNarrowed(filter: InboxFilter): boolean {
  return (
    filter.selectedDateOptions !== AppConstants.filterSelectedOptions.lastMonth ||
    filter.flagValue !== 0 ||
    filter.priorityValue !== 0 ||
    filter.unread ||
    filter.mentionUsers ||
    filter.filterTags.length > 0 ||
    isPresent(filter.searchKeyword)
  );
}
