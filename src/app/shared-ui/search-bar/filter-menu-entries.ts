import { AppConstants } from '../../core/constants/app-constants';
import { MessageFilter } from './message-filter';
import { getPriority } from './message-marks';

export interface FilterMenuEntry {
  /** "category" is a chat room's own: members' messages, notices or both. */
  name: keyof MessageFilter | 'category';
  label: string;
  /** Name of the icon; the flag has a file of its own. */
  icon?: string;
  /** Colour class of the icon. */
  colour?: string;
  isOn: boolean;
}

/** Who looks at the menu. */
export interface FilterMenuUser {
  isPatient: boolean;
  isPartner: boolean;
  /** May put tags on threads. */
  canTag: boolean;
}

/** The entries that the inbox and a chat room have in common. */
export function commonFilterEntries(
  filter: Pick<MessageFilter, 'tags' | 'priority' | 'mentions' | 'flag'>,
  flagColour: string,
) {
  const hasTags = filter.tags.length > 0;
  const [priorityIcon, priorityColour] = getPriority(filter.priority).split(' ');
  return {
    tags: {
      name: 'tags',
      label: 'LABELS.FILTER_BY_TAGS',
      icon: hasTags ? 'pricetags' : 'pricetags-outline',
      isOn: hasTags,
    },
    priority: {
      name: 'priority',
      label: 'LABELS.FILTER_BY_PRIORITY',
      icon: priorityIcon,
      colour: priorityColour,
      isOn: filter.priority !== 0,
    },
    mentions: { name: 'mentions', label: 'LABELS.MY_MENTIONS', icon: 'at', isOn: filter.mentions },
    flag: {
      name: 'flag',
      label: 'BUTTONS.FLAG',
      colour: `flag-${flagColour}`,
      isOn: filter.flag !== AppConstants.flagTypes.noFlag,
    },
  } satisfies Record<string, FilterMenuEntry>;
}

export function filterMenuEntries(
  filter: MessageFilter,
  flagColour: string,
  user: FilterMenuUser,
): FilterMenuEntry[] {
  const { tags, priority, mentions, flag } = commonFilterEntries(filter, flagColour);
  const entries: (FilterMenuEntry & { isHidden?: boolean })[] = [
    {
      name: 'unread',
      label: 'LABELS.FILTER_BY_UNREAD',
      icon: filter.unread ? 'mail-unread-outline' : 'mail-outline',
      isOn: filter.unread,
    },
    { ...tags, isHidden: (user.isPatient || user.isPartner) && !user.canTag },
    priority,
    mentions,
    flag,
    {
      name: 'threadTypes',
      label: 'LABELS.MESSAGE_TYPE',
      icon: 'chatbubbles-outline',
      isOn: filter.threadTypes.length > 0,
      isHidden: user.isPatient,
    },
  ];
  return entries.filter(({ isHidden }) => !isHidden);
}
