/*
 * Holds the rules behind the room's filter menu as pure functions: which entries a user gets, and
 * what becomes of the filter when a category is picked.
 */
import {
  FilterMenuEntry,
  commonFilterEntries,
} from '../../shared-ui/search-bar/filter-menu-entries';
import { getIonFlagClass } from '../../shared-ui/search-bar/message-marks';
import { HistoryFilter, isFiltered, noFilter } from '../history/history-filter';

const everything = '0';

export interface FilterUser {
  isPatient: boolean;
  isPartner: boolean;
  enableTagging: boolean;
  enableFlagging: boolean;
}

export function roomFilterEntries(filter: HistoryFilter, user: FilterUser): FilterMenuEntry[] {
  const { tags, priority, flag, mentions } = commonFilterEntries(
    {
      tags: filter.filteredTags,
      priority: filter.priorityFilterValue,
      flag: filter.flagFilterValue,
      mentions: filter.showMentionMessages,
    },
    getIonFlagClass(filter.flagFilterValue),
  );
  // Marked as on for any category but the default '1', so '0', which shows everything, is marked
  // too.
  const category: FilterMenuEntry = {
    name: 'category',
    label: 'LABELS.MESSAGE_TYPE',
    icon: 'chatbubbles-outline',
    isOn: filter.filterOptions !== noFilter.filterOptions,
  };
  return [
    ...(user.enableTagging && !user.isPatient && !user.isPartner ? [tags] : []),
    priority,
    ...(user.enableFlagging ? [flag] : []),
    mentions,
    ...(user.isPatient ? [] : [category]),
  ];
}

/** Who asks for everything means it: the other filters go. */
export function withCategory(
  filter: HistoryFilter,
  filterOptions: string,
): { filter: HistoryFilter; hasCleared: boolean } {
  // The category is set to its default before the test, so that only the other filters count. From
  // tags plus '2' to '0' this is true; from '2' alone it is false.
  const hasCleared =
    filterOptions === everything &&
    isFiltered({ ...filter, filterOptions: noFilter.filterOptions });
  return { filter: { ...(hasCleared ? noFilter : filter), filterOptions }, hasCleared };
}
