import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';

export interface FilterTag {
  id: number | string;
  name?: string;
}

/** What the inbox is filtered by, besides dates and a search. */
export interface MessageFilter {
  readonly unread: boolean;
  readonly mentions: boolean;
  /** 0 or a `MessagePriority`. */
  readonly priority: number;
  /** One of `AppConstants.flagTypes`. */
  readonly flag: number;
  readonly tags: readonly FilterTag[];
  /** Ids of `ChatThreadTypeOptions`. */
  readonly threadTypes: readonly number[];
}

/** What pages are told of a change: the whole filter, in the fields of the inbox request. */
export interface SearchBarFilter {
  filter: {
    mentionUsers: boolean;
    priorityValue: number;
    flagValue: number;
    unread: boolean;
    /** Ids, joined by ",". */
    tags: string;
    chatThreadTypes: number[];
  };
}

export function toSearchBarFilter(filter: MessageFilter): SearchBarFilter {
  return {
    filter: {
      mentionUsers: filter.mentions,
      priorityValue: filter.priority,
      flagValue: filter.flag,
      unread: filter.unread,
      tags: filter.tags.map(({ id }) => id).join(','),
      chatThreadTypes: [...filter.threadTypes],
    },
  };
}

export function isFiltered(filter: MessageFilter): boolean {
  return (
    filter.unread ||
    filter.mentions ||
    filter.priority !== 0 ||
    filter.flag !== AppConstants.flagTypes.noFlag ||
    !isBlank(filter.tags) ||
    filter.threadTypes.length > 0
  );
}

/** Pages keep tags as whole records or as their ids alone. */
export function readTags(tags: readonly (FilterTag | number)[] | null | undefined): FilterTag[] {
  return (tags ?? []).map((tag) => (typeof tag === 'number' ? { id: tag } : tag));
}

/** The filter after its page changed some of it; the rest stays as the user chose it since. */
export function takeOver(
  filter: MessageFilter,
  given: MessageFilter,
  givenBefore: MessageFilter,
): MessageFilter {
  const names = Object.keys(given) as (keyof MessageFilter)[];
  const changed = names.filter((name) => given[name] !== givenBefore[name]);
  return { ...filter, ...Object.fromEntries(changed.map((name) => [name, given[name]])) };
}
