import { AppConstants } from '../../core/constants/app-constants';
import type { FilterTag } from '../../shared-ui/search-bar/message-filter';

const [, , noticesOnly] = AppConstants.messageFilterOptions.map(({ value }) => value);

/** What the server narrows a room's history by. */
export interface HistoryFilter {
  filteredTags: readonly FilterTag[];
  /** 0 is any. */
  priorityFilterValue: number;
  /** 0 is any. */
  flagFilterValue: number;
  showMentionMessages: boolean;
  /** A value of `messageFilterOptions`: everything, members' messages, or system messages. */
  filterOptions: string;
}

export const noFilter: HistoryFilter = {
  filteredTags: [],
  priorityFilterValue: 0,
  flagFilterValue: 0,
  showMentionMessages: false,
  filterOptions: '1',
};

export function isFiltered(filter: HistoryFilter): boolean {
  return (
    filter.filteredTags.length > 0 ||
    filter.priorityFilterValue !== 0 ||
    filter.flagFilterValue !== 0 ||
    filter.showMentionMessages ||
    filter.filterOptions !== noFilter.filterOptions
  );
}

/** The filter itself if it hides nothing that people have written. */
export function withAllMessages(filter: HistoryFilter): HistoryFilter {
  const { filterOptions } = filter;
  const category = filterOptions === noticesOnly ? noFilter.filterOptions : filterOptions;
  const hidesSome = isFiltered({ ...filter, filterOptions: noFilter.filterOptions });
  return hidesSome || category !== filterOptions
    ? { ...noFilter, filterOptions: category }
    : filter;
}

/** The filter as the history request spells it. */
export function filterQuery(filter: HistoryFilter, currentUser: number) {
  return {
    messagePriority: filter.priorityFilterValue,
    flagVlaue: filter.flagFilterValue,
    messageFilter: filter.filterOptions,
    tagIds: filter.filteredTags.map((tag) => tag.id).join(','),
    mentionedUsers: filter.showMentionMessages ? [currentUser] : [],
  };
}
