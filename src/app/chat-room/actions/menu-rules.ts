import { AppConstants } from '../../core/constants/app-constants';
import { unicodeConvert } from '../../shared-ui/pipes/unicode-convert-pipe';
import { isDeleted, isMessageSending } from '../chat-message';
import type { ChatMessage } from '../chat-records';

export type MenuAction = 'reply' | 'tag' | 'sign' | 'copy' | 'delete';

export interface MenuContext {
  currentUser: number;
  takesReplies: boolean;
  enableTagging: boolean;
  enableSign: boolean;
  /** Browsers have a way of their own. */
  canCopy: boolean;
}

/** What the menu of a row offers, from top to bottom. */
export function menuActions(row: ChatMessage, context: MenuContext): MenuAction[] {
  if (isDeleted(row)) return [];
  const isOwn = row.userid === context.currentUser;
  const offered: Record<MenuAction, boolean> = {
    reply: context.takesReplies,
    tag: context.enableTagging,
    sign: isOwn && row.sign === AppConstants.falseAsString && context.enableSign,
    copy: context.canCopy,
    delete: isOwn,
  };
  const actions = (Object.keys(offered) as MenuAction[]).filter((action) => offered[action]);
  // The server does not know the row's id yet.
  return isMessageSending(row.id) ? actions.filter((action) => action === 'copy') : actions;
}

export function textFromHtml(html: string): string {
  return AppConstants.removeHtmlTags.reduce(
    (text, { value, replaceWith }) => text.replace(value, replaceWith),
    unicodeConvert(html),
  );
}
