/*
 * Works out the menu from the organisation's switches, the user's privileges and the kind of user.
 * `menuFor` lists the top level in display order and takes the contents of larger sections from
 * helpers; whatever does not apply is `false` until `shown` removes it. The functions only read
 * the `MenuUser` they are given, so the result has to be built again when that user changes.
 */
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { RoutePaths } from '../../core/constants/route-paths';

/** What the menu has to know about the signed-in user. */
export interface MenuUser {
  isPatient: boolean;
  isNursingAgencyUser: boolean;
  mayStartChats: boolean;
  /** The organisation has switched this on. */
  has(key: ConfigKeys): boolean;
  /** The user holds at least one of these privileges. */
  may(...privileges: Privileges[]): boolean;
}

/**
 * Told apart from a section by the absence of `entries`, so an entry must not get a property of
 * that name.
 */
export interface MenuEntry {
  /** Translation keys; the second line tells two entries of nearly one name apart. */
  label: string;
  about?: string;
  icon: string;
  /** An address, or what else a tap does. */
  opens: RoutePaths | 'new message' | 'logout';
}

/** Entries that unfold under a heading. */
export interface MenuSection {
  label: string;
  icon: string;
  entries: readonly MenuEntry[];
}

const svg = (name: string) => `assets/icon/material-svg/${name}.svg`;

/** The menu of one user, from top to bottom. A section in which nothing is left is left out. */
export function menuFor(user: MenuUser): (MenuEntry | MenuSection)[] {
  // The order here is the order on screen. `satisfies` checks each object against the menu types
  // without a cast, while the `false` left by a failed condition stays allowed.
  const entries = [
    { label: 'MENU.HOME', icon: svg('home-outline'), opens: RoutePaths.home },
    user.has(ConfigKeys.enableMsgCenter) && {
      label: 'MENU.MESSAGE_CENTER',
      icon: svg('email'),
      entries: messageEntries(user),
    },
    user.has(ConfigKeys.enableUserCenter) &&
      !user.isNursingAgencyUser && {
        label: 'MENU.USER_CENTER',
        icon: svg('account-multiple'),
        entries: userEntries(user),
      },
    user.has(ConfigKeys.enableDocCenter) && {
      label: 'MENU.DOCUMENT_CENTER',
      icon: 'assets/icon/menu/signing-head-icon-white.png',
      opens: RoutePaths.documentCenter,
    },
    user.has(ConfigKeys.enableDeliveryCenter) &&
      user.isPatient && {
        label: 'MENU.DELIVERY_CENTER',
        icon: svg('truck'),
        opens: RoutePaths.deliveryCenter,
      },
    user.has(ConfigKeys.enableFormCenter) && {
      label: 'MENU.FORM_CENTER',
      icon: svg('note-text'),
      opens: RoutePaths.formCenter,
    },
    user.has(ConfigKeys.enableEduCenter) && {
      label: 'MENU.EDUCATION_CENTER',
      icon: svg('book'),
      entries: [
        {
          label: 'MENU.VIEW_EDUCATION_MAT',
          icon: svg('eye-regular'),
          opens: RoutePaths.educationCenterMaterial,
        },
      ],
    },
    user.has(ConfigKeys.enableScheduleCenter) && {
      label: 'MENU.SCHEDULE_CENTER',
      icon: svg('calendar'),
      entries: scheduleEntries(user),
    },
    user.has(ConfigKeys.enableMobilePAH) &&
      user.may(Privileges.enablePatientActivityHub) &&
      !user.isPatient && {
        label: 'TITLES.PATIENT_ACTIVITY_HUB',
        icon: svg('account-switch'),
        opens: RoutePaths.patientActivity,
      },
    { label: 'MENU.MY_PROFILE', icon: svg('account-outline'), opens: RoutePaths.profileUser },
    user.has(ConfigKeys.showSupportAndFeedback) && {
      label: 'MENU.APP_SUPPORT',
      icon: svg('comment-text-outline'),
      opens: RoutePaths.support,
    },
    { label: 'MENU.LOGOUT', icon: svg('logout'), opens: 'logout' },
  ] satisfies (MenuEntry | MenuSection | false)[];
  // Conditions that failed go first, because `in` needs an object on its right. After that a
  // heading with nothing under it goes too: a user center switched on for somebody who may neither
  // add nor invite leaves an empty section.
  return shown<MenuEntry | MenuSection>(entries).filter(
    (entry) => !('entries' in entry) || entry.entries.length > 0,
  );
}

/**
 * Active messages have no condition of their own, so this section is never empty once the message
 * center is on. Masked messages need both the organisation's switch and the user's privilege.
 */
function messageEntries(user: MenuUser): MenuEntry[] {
  return shown([
    user.mayStartChats && {
      label: 'MENU.NEW_MESSAGE',
      icon: svg('message-text'),
      opens: 'new message',
    },
    { label: 'MENU.ACTIVE_MESSAGES', icon: svg('message'), opens: RoutePaths.activeMessages },
    user.may(Privileges.sendBroadcaseMessage) && {
      label: 'MENU.SEND_BROADCAST_MESSAGES',
      icon: svg('message-text-outline'),
      opens: RoutePaths.broadCastMessage,
    },
    user.has(ConfigKeys.enableMaskedMsg) &&
      user.may(Privileges.sendMaskedMessage) && {
        label: 'MENU.SEND_MASKED_MESSAGES',
        icon: svg('forum'),
        opens: RoutePaths.maskedMessage,
      },
    user.may(Privileges.showArchive) && {
      label: 'MENU.ARCHIVED_MESSAGES',
      icon: svg('delete-variant'),
      opens: RoutePaths.archivedMessage,
    },
  ]);
}

/**
 * The one section that can come out empty, since both of its entries depend on privileges.
 */
function userEntries(user: MenuUser): MenuEntry[] {
  // Adding takes two calls of `may` because one call is content with a single match: the general
  // right and at least one kind of user are both needed. With `allowAddUser` and
  // `addVirtualPartnerUsers` the entry appears; with either alone it does not. Inviting has no
  // such general right, so any one of its three privileges will do.
  return shown([
    user.may(Privileges.allowAddUser) &&
      user.may(
        Privileges.addVirtualPatientUsers,
        Privileges.addVirtualEnrolledStaffUsers,
        Privileges.addVirtualPartnerUsers,
      ) && {
        label: 'MENU.ADD_USERS',
        about: 'LABELS.ABOUT_ADDING',
        icon: svg('account-plus'),
        opens: RoutePaths.addUser,
      },
    user.may(
      Privileges.allowPatientEnrollment,
      Privileges.allowStaffEnrollment,
      Privileges.allowPartnerEnrollment,
    ) && {
      label: 'MENU.INVITE_USERS',
      about: 'LABELS.ABOUT_INVITING',
      icon: 'assets/icon/menu/invite-user.png',
      opens: RoutePaths.inviteUser,
    },
  ]);
}

/**
 * Visits are there for everybody, so the section never empties; a patient gets them alone, without
 * the availability entry.
 */
function scheduleEntries(user: MenuUser): MenuEntry[] {
  return shown([
    { label: 'MENU.VISITS', icon: svg('schedule'), opens: RoutePaths.scheduleCenterVisits },
    !user.isPatient && {
      label: 'MENU.MANAGE_AVAILABILITY',
      icon: svg('pen'),
      opens: RoutePaths.scheduleCenterManage,
    },
  ]);
}

/**
 * Drops exactly `false` and nothing else that is falsy, which is enough because the conditions are
 * booleans. The type guard tells TypeScript that what remains is `T`.
 */
function shown<T>(entries: readonly (T | false)[]): T[] {
  return entries.filter((entry): entry is T => entry !== false);
}
