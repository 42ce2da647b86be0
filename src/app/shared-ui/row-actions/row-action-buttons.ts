/** One of the actions that a list offers behind the swipe of a row. */
export interface RowActionButton {
  /** A translation key. */
  label: string;
  /** A name of `rowActionIcons`. */
  icon: string;
  /** What the list tells its page when the action is tapped. */
  action: string;
  /** The icon stands above the caption. */
  slot: 'top';
  /** Its colour: "restore" and "resend" are green, "archive" and "cancel" blue, "danger" red. */
  class: string;
  /** The privilege that the user must hold; empty needs none. */
  permission: string;
  id: string;
  show: boolean;
}

const common = { slot: 'top', permission: '', show: true } as const;

/** Templates: a page gives each row copies of its own, with `show` decided for that row. */
export const RowActionButtons = {
  restore: {
    ...common,
    label: 'BUTTONS.RESTORE',
    icon: 'refresh',
    action: 'restore',
    class: 'restore',
    id: 'refresh',
  },
  resend: {
    ...common,
    label: 'BUTTONS.RESEND',
    icon: 'refresh',
    action: 'resend',
    class: 'resend',
    id: 'resend',
  },
  reminder: {
    ...common,
    label: 'BUTTONS.REMINDER',
    icon: 'time',
    action: 'reminder',
    class: 'resend',
    id: 'reminder',
  },
  cancel: {
    ...common,
    label: 'BUTTONS.CANCEL',
    icon: 'close-circle',
    action: 'cancel',
    class: 'cancel',
    id: 'cancel',
  },
  archive: {
    ...common,
    label: 'BUTTONS.ARCHIVE',
    icon: 'trash',
    action: 'archive',
    class: 'archive',
    id: 'archive',
  },
  cancelDraft: {
    ...common,
    label: 'BUTTONS.CANCEL',
    icon: 'close-circle',
    action: 'cancelDraft',
    class: 'cancel',
    id: 'cancel-draft',
  },
  delete: {
    ...common,
    label: 'BUTTONS.DELETE',
    icon: 'trash',
    action: 'delete',
    class: 'archive',
    id: 'delete',
  },
  inactivate: {
    ...common,
    label: 'BUTTONS.INACTIVATE',
    icon: 'ban',
    action: 'inactivate',
    class: 'archive',
    id: 'inactivate',
  },
  invite: {
    ...common,
    label: 'BUTTONS.INVITE',
    icon: 'add',
    action: 'invite',
    class: 'archive',
    id: 'invite',
  },
  activate: {
    ...common,
    label: 'BUTTONS.ACTIVATE',
    icon: 'checkmark',
    action: 'activate',
    class: 'archive',
    id: 'activate',
  },
} as const satisfies Readonly<Record<string, Readonly<RowActionButton>>>;
