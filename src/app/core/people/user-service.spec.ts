/*
 * Drives UserService with settings placed in the signed-in user's config, and checks whom a
 * message can reach, whom a form can reach, and how transformUserList shapes rows for different
 * action types. Every test gets its service from usersOf.
 */
import { TestBed } from '@angular/core/testing';
import { AppConstants } from '../constants/app-constants';
import { ConfigKeys } from '../constants/config-keys';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { RecipientRecord } from './recipients';
import { UserService } from './user-service';

const { enableApplessModel, enableVerificationOfCellAndMobile, defaultPatientsWorkflow } =
  ConfigKeys;
const { recipients, onBehalf, associated } = AppConstants.signatureRequestActionType;

/**
 * Sets the user before asking for the service, so the settings are there whenever it reads them.
 * The id is text here and the number 34 in the lists, so leaving the user out has to bridge the
 * two.
 */
function usersOf(config: UserData['config'] = {}): UserService {
  TestBed.inject(SharedService).userData.set({ userId: '34', config } as UserData);
  return TestBed.inject(UserService);
}

/**
 * An address or number counts for isOptedIn only together with its flag, which is text in one
 * record and a number in the other.
 */
const byMail = { email: 'ann@home.test', enable_email_notifications: '1' };
const byPhone = { mobile: '5550100', countryCode: '+1', enable_sms_notifications: 1 };

// A record with hasAnyContactMethod is judged by its flags, whether links are sent or not; one
// without it needs links and its own opt-in. So the opted-out number stays unreachable although
// byMail alone would pass.
it.each<[string, Partial<RecipientRecord> | undefined, boolean, boolean]>([
  ['nobody', undefined, true, false],
  ['an enrolled user, whatever else', { password: 'x', hasAnyContactMethod: false }, false, true],
  ['a valid address', { hasAnyContactMethod: true, hasValidEmail: true }, false, true],
  [
    'an address opted out, but a number',
    { hasAnyContactMethod: true, hasValidEmail: 1, emailOptedOut: 1, hasValidMobile: 1 },
    false,
    true,
  ],
  [
    'a number opted out',
    { hasAnyContactMethod: true, hasValidMobile: true, smsOptedOut: true, ...byMail },
    true,
    false,
  ],
  ['no contact method', { hasAnyContactMethod: false, hasValidEmail: true }, true, false],
  ['an older record with an address', byMail, true, true],
  ['an older record with an address, without links', byMail, false, false],
  ['an older record with a number', byPhone, true, true],
  ['an older record with half a number', { ...byPhone, countryCode: '' }, true, false],
  ['an older record opted out', { ...byMail, enable_email_notifications: 0 }, true, false],
])('finds out whether %s can be contacted', (_, user, sendsLinks, expected) => {
  const users = usersOf({ [enableApplessModel]: sendsLinks ? '1' : '0' });
  expect(users.isUserContactable(user && { userId: 1, ...user })).toBe(expected);
});

it.each([
  ['with links', '1', true],
  ['without links', '0', false],
])('%s, a form reaches an account, and an address %s', (_, links, reachesAddress) => {
  const users = usersOf({ [enableApplessModel]: links });
  const known = { userId: 1, hasAnyContactMethod: true, hasValidEmail: true };
  // The table above takes such a record for contactable even without links; a form needs the links
  // too, unless there is an account.
  expect(users.canGetForm(known)).toBe(reachesAddress);
  expect(users.canGetForm({ ...known, password: true })).toBe(true);
});

describe('the list of a chooser', () => {
  const self = { userId: 34, displayName: 'Me' };
  const child = {
    userId: 61,
    displayName: 'Tim Lee',
    role: '3',
    dateOfBirth: '2019-05-04',
    careGiver: { displayName: 'Ann Lee', dob: '1985-02-03' },
  };

  it('leaves the user out and shows whose birth date tells people apart', async () => {
    const users = usersOf();
    // Tim has the patient's role, so Ann's date replaces his, and the text shows 1985-02-03 as
    // 02/03/1985.
    expect(await users.transformUserList([self, child], recipients)).toEqual([
      {
        ...child,
        id: 61,
        dateOfBirth: '1985-02-03',
        patientClick: false,
        displayText: 'Ann Lee (Tim Lee) - 02/03/1985 (Enrolled)',
      },
    ]);
    // On behalf, rows get neither patientClick nor displayText; for associated people the list
    // comes back as it was, the user included.
    expect(await users.transformUserList([self, child], onBehalf)).toEqual([
      { ...child, id: 61, dateOfBirth: '1985-02-03' },
    ]);
    expect(await users.transformUserList([self, child], associated)).toEqual([self, child]);
    expect(await users.transformUserList(null, recipients)).toEqual([]);
  });

  const links = { [enableApplessModel]: '1' };
  const contacts = { alternateContacts: [{ tenantRoleId: 8 }] };
  // With links, a tap opens the contacts if the virtual patient has some, but neither an address
  // in userName nor a full number. Where contacts are verified it doesn't. Without links, being
  // virtual is enough, even with no contacts.
  it.each<[string, UserData['config'], object, boolean]>([
    ['nobody to reach', links, {}, false],
    ['others to reach', links, contacts, true],
    ['an address', links, { ...contacts, userName: 'tim@home.test' }, false],
    ['a number', links, { ...contacts, ...byPhone }, false],
    [
      'others, where addresses are verified',
      { ...links, [enableVerificationOfCellAndMobile]: '1' },
      contacts,
      false,
    ],
    ['no links to send', {}, {}, true],
  ])(
    'opens the contacts of a patient without an account: %s',
    async (_, config, more, expected) => {
      const patient = { ...child, isVirtual: true, ...more };
      const [shaped] = await usersOf(config).transformUserList([patient], recipients);
      expect(shaped).toMatchObject({ patientClick: expected });
      expect(shaped).toMatchObject({ displayText: expect.stringMatching(/\(Virtual\)$/) });
    },
  );

  // The contact's role is 8. The list ['8,9'] turns into the text "8,9" and so holds it, while [9]
  // and undefined do not.
  it.each([
    ['8,9', true],
    [['8,9'], true],
    [[9], false],
    [undefined, false],
  ])('keeps contacts whose role may sign: %j', async (signatureByRoles, isKept) => {
    const users = usersOf({ [defaultPatientsWorkflow]: AppConstants.workflowAlternateContact });
    const list = [{ ...child, ...contacts }];
    const [shaped] = await users.transformUserList(list, recipients, { signatureByRoles });
    expect('alternateContacts' in shaped).toBe(isKept);
    // Shaping deletes from a copy, so the caller's row keeps its contacts.
    expect(list[0]).toHaveProperty('alternateContacts');
  });
});
