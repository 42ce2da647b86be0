import { TagType } from '../../core/constants/chat-enumerations';
import { isPresent } from '../../core/helpers/blank';
import { parseJsonDeep } from '../../core/helpers/json';

/** A tag as threads, messages and the list of all tags carry it. */
export interface ChatTag {
  id: number | string;
  name?: string;
  bgColor?: string;
  fontColor?: string;
  /** A `TagType`; without it `threadLevel` tells. */
  type?: string | null;
  threadLevel?: boolean;
  /** A record, or its JSON text. */
  metaData?: unknown;
  meta?: unknown;
  /** One of `AppConstants.tagUserTypes`; only in the list of all tags. */
  userType?: string | null;
}

export interface ShownTag extends ChatTag {
  /** An outside system looks after the tag, so nobody removes it here. */
  enableIntegration: boolean;
}

export function isThreadLevel({ type, threadLevel }: ChatTag): boolean {
  return isPresent(type) ? type === TagType.THREAD : threadLevel === true;
}

/** A tag that several messages of a thread carry shows once. */
export function acceptTags(tags: readonly ChatTag[]): ShownTag[] {
  const accepted: ShownTag[] = [];
  for (const tag of tags) {
    if (accepted.some((before) => before.id === tag.id && !isThreadLevel(before))) continue;
    const enabled = (parseJsonDeep(tag.metaData || tag.meta) || {})['enableIntegration'];
    accepted.push({ ...tag, enableIntegration: isPresent(enabled) && !!enabled });
  }
  return accepted;
}

/** A tag is removed where it was put: on the thread, or on its message. */
export function isRemovable(tag: ShownTag, isThread: boolean): boolean {
  return isThreadLevel(tag) === isThread && !tag.enableIntegration;
}
