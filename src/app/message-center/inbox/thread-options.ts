/*
 * Decides from a thread and the user's rights which options appear on swiping and which in the
 * sheet behind "More". Both functions only read their arguments and return the options in display
 * order. The rule for forwarding is shared, so a thread that cannot be forwarded neither offers it
 * in the sheet nor gets "More" because of it.
 */
import { RowActionButton, RowActionButtons } from '../../shared-ui/row-actions/row-action-buttons';
import { InboxThread } from '../store/inbox.records';
import { isGeneralMessageOrGroup } from './thread-rules';

/** What the list and its user decide about the options of every row. */
export interface ThreadRights {
  isArchived: boolean;
  enableFlagging: boolean;
  mayForward: boolean;
  mayTag: boolean;
  /** Without it nobody finds what they have archived. */
  showArchive: boolean;
}

export interface SheetOption {
  action: 'pin' | 'unpin' | 'flag' | 'forward' | 'tags';
  label: string;
  icon: string;
}

/**
 * The spread makes a copy, so the button definitions shared with other lists keep their own id and
 * class.
 */
const archive = { ...RowActionButtons.archive, id: 'archieve-chat', class: 'danger' };
const restore = { ...RowActionButtons.restore, id: 'restore-chat' };
/**
 * Starts from the archive button and overrides what differs. The empty class matters: without it
 * "More" would inherit 'danger'.
 */
const more = {
  ...archive,
  label: 'BUTTONS.MORE',
  icon: 'ellipsis-horizontal-outline',
  action: 'more',
  id: 'more',
  class: '',
};

function showForwardButton(thread: InboxThread, rights: ThreadRights): boolean {
  return rights.mayForward && isGeneralMessageOrGroup(thread.messageCategory);
}

export function swipeOptions(thread: InboxThread, rights: ThreadRights): RowActionButton[] {
  // An archived list offers restoring only, and only for threads marked as archived by the user.
  if (rights.isArchived) return thread.isSelfArchived ? [restore] : [];
  // Pinning does not count here: where flagging, tagging and forwarding are all ruled out, "More"
  // is absent although its sheet would still hold the pin option.
  const hasMore = rights.enableFlagging || rights.mayTag || showForwardButton(thread, rights);
  return [...(hasMore ? [more] : []), ...(rights.showArchive ? [archive] : [])];
}

/** What "More" offers. */
export function sheetOptions(thread: InboxThread, rights: ThreadRights): SheetOption[] {
  // An option that is ruled out leaves false in its place, which the filter at the end removes.
  const options: (SheetOption | false)[] = [
    thread.pinnedStatus
      ? { action: 'unpin', label: 'BUTTONS.UNPIN', icon: 'push-pin-slash' }
      : { action: 'pin', label: 'BUTTONS.PIN', icon: 'push-pin' },
    rights.enableFlagging &&
      !thread.isPatientInitiatedChat && { action: 'flag', label: 'BUTTONS.FLAG', icon: 'flag' },
    showForwardButton(thread, rights) && {
      action: 'forward',
      label: 'BUTTONS.FORWARD',
      icon: 'arrow-redo-outline',
    },
    rights.mayTag && { action: 'tags', label: 'BUTTONS.TAGS', icon: 'pricetags-outline' },
  ];
  return options.filter((option) => !!option);
}
