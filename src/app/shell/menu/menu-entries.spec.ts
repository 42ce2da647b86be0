/*
 * Checks which menu entries each kind of user gets, and in which order. Every case names only what
 * differs from a plain staff user without switches or privileges; `labels` turns that into a
 * `MenuUser`, calls `menuFor` and flattens the result into short names for comparison.
 */
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { MenuUser, menuFor } from './menu-entries';

const { enableMsgCenter, enableMaskedMsg, enableUserCenter, enableScheduleCenter } = ConfigKeys;
const { enableDeliveryCenter, enableMobilePAH } = ConfigKeys;
const { sendMaskedMessage, sendBroadcaseMessage, showArchive, allowAddUser } = Privileges;
const { addVirtualPartnerUsers, allowStaffEnrollment, enablePatientActivityHub } = Privileges;

/**
 * Whatever is left out counts as switched off, not granted or, for the user, as the default in
 * `labels`.
 */
interface Case {
  on?: ConfigKeys[];
  may?: Privileges[];
  user?: Partial<MenuUser>;
  /** Labels without their group, entries of a section after it. */
  shows: string[];
}

function labels({ on = [], may = [], user }: Case): string[] {
  // The case's own user values are spread last, so `isPatient: true` replaces the default of
  // false.
  const entries = menuFor({
    isPatient: false,
    isNursingAgencyUser: false,
    mayStartChats: false,
    has: (key) => on.includes(key),
    // Mirrors the rule of `MenuUser.may`: one matching privilege among those asked for is enough.
    may: (...privileges) => privileges.some((privilege) => may.includes(privilege)),
    ...user,
  });
  // A heading is followed by its entries, so a user section with one entry gives USER_CENTER,
  // ADD_USERS. The group is cut off at the dot: 'MENU.HOME' becomes 'HOME'.
  return entries
    .flatMap((entry) => [entry, ...('entries' in entry ? entry.entries : [])])
    .map(({ label }) => label.split('.')[1]);
}

/**
 * These three come without any switch or privilege. The first stands above whatever a case shows,
 * the other two below it.
 */
const always = ['HOME', 'MY_PROFILE', 'LOGOUT'];

describe('menuFor', () => {
  // The first case grants every privilege but switches nothing on, which shows that privileges
  // alone open no center. The cases for adding users give each half of the condition without the
  // other, and the last two give staff and a patient the same switches.
  it.each<[string, Case]>([
    ['nothing switched on', { may: Object.values(Privileges), shows: [] }],
    [
      'every message privilege',
      {
        on: [enableMsgCenter, enableMaskedMsg],
        may: [sendMaskedMessage, sendBroadcaseMessage, showArchive],
        user: { mayStartChats: true },
        shows: [
          'MESSAGE_CENTER',
          'NEW_MESSAGE',
          'ACTIVE_MESSAGES',
          'SEND_BROADCAST_MESSAGES',
          'SEND_MASKED_MESSAGES',
          'ARCHIVED_MESSAGES',
        ],
      },
    ],
    [
      'masked messages switched off',
      {
        on: [enableMsgCenter],
        may: [sendMaskedMessage],
        shows: ['MESSAGE_CENTER', 'ACTIVE_MESSAGES'],
      },
    ],
    [
      'may add users, and has a kind to add',
      {
        on: [enableUserCenter],
        may: [allowAddUser, addVirtualPartnerUsers],
        shows: ['USER_CENTER', 'ADD_USERS'],
      },
    ],
    [
      'may add users, but no kind of them',
      { on: [enableUserCenter], may: [allowAddUser], shows: [] },
    ],
    [
      'has a kind to add, but may not add: no empty section',
      { on: [enableUserCenter], may: [addVirtualPartnerUsers], shows: [] },
    ],
    [
      'invites staff',
      {
        on: [enableUserCenter],
        may: [allowStaffEnrollment],
        shows: ['USER_CENTER', 'INVITE_USERS'],
      },
    ],
    [
      'of a nursing agency',
      {
        on: [enableUserCenter],
        may: [allowStaffEnrollment],
        user: { isNursingAgencyUser: true },
        shows: [],
      },
    ],
    [
      'staff',
      {
        on: [enableDeliveryCenter, enableScheduleCenter, enableMobilePAH],
        may: [enablePatientActivityHub],
        shows: ['SCHEDULE_CENTER', 'VISITS', 'MANAGE_AVAILABILITY', 'PATIENT_ACTIVITY_HUB'],
      },
    ],
    [
      'a patient',
      {
        on: [enableDeliveryCenter, enableScheduleCenter, enableMobilePAH],
        may: [enablePatientActivityHub],
        user: { isPatient: true },
        shows: ['DELIVERY_CENTER', 'SCHEDULE_CENTER', 'VISITS'],
      },
    ],
  ])('%s', (_name, given) => {
    // The comparison is exact, so an entry too many or out of order fails the case just as a
    // missing one does.
    const [home, ...others] = always;
    expect(labels(given)).toEqual([home, ...given.shows, ...others]);
  });
});
