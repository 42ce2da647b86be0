/*
 * Checks with tables which extra fields go to the server beside a message, and two small rules
 * about messages and notices. Each routing case builds an author from a partial user record,
 * passes it with a room and its rows to `setUserMessageServerData`, and compares only the fields
 * in question. No services or test bed are needed, because the functions work on their arguments
 * alone.
 */
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { UserData } from '../../core/state/user-data';
import { isFirstChat, showIncomingMessage } from './message-rules';
import { ChatMessagePayload } from './message.records';
import { setUserMessageServerData } from './routing-data';

const text = { type: 'text' } as ChatMessagePayload;
const attachment = { type: 'attachment' } as ChatMessagePayload;

/**
 * The user gets an empty config because the routing code reads from it without checking. A config
 * in `user` replaces it as a whole. Escalation is the default privilege, so tests of plain authors
 * must pass an empty list.
 */
function author(user: Partial<UserData>, privileges: string[] = [Privileges.messageEscalation]) {
  return { user: { config: {}, ...user } as UserData, privileges, isWorkingHour: true };
}

// With `escalateFirst` only an empty room escalates. With `escalateAll` the rows don't matter:
// type 2 is ruled out as masked, and base id "12" as a room that belongs to another, while "0"
// counts as none. The configured "15" must come out as a number.
it.each([
  ['', {}, [{}], 15],
  ['escalateFirst', {}, [], 15],
  ['escalateFirst', {}, [{}], undefined],
  ['escalateAll', { messageType: 0, baseId: '0' }, [{}], 15],
  ['escalateAll', { messageType: 2 }, [], undefined],
  ['escalateAll', { baseId: '12' }, [], undefined],
])('with "%s" in the room %j with rows %j, escalates after %s', (behaviour, room, rows, time) => {
  const config = {
    [ConfigKeys.messageEscalationBehavior]: behaviour,
    [ConfigKeys.escalationTime]: '15',
  };
  expect(setUserMessageServerData(text, room, rows, author({ config }))['escalationTime']).toBe(
    time,
  );
});

it('routes every text, but an attachment only for those who escalate or remind', () => {
  const plain = author({ tenantId: 5 }, []);
  const routed = setUserMessageServerData(text, {}, [], plain);
  expect(routed).toMatchObject({ tenantId: 5, workingHour: true });
  expect(routed).not.toHaveProperty('scheduleInterval');
  // `toBe` asks for the very same object: an attachment from somebody without either privilege is
  // passed through untouched, not copied.
  expect(setUserMessageServerData(attachment, {}, [], plain)).toBe(attachment);
  const reminding = author({ config: { [ConfigKeys.workingHour]: '1' } }, [
    Privileges.messageReminder,
  ]);
  expect(setUserMessageServerData(attachment, {}, [], reminding)['allow24HourWorking']).toBe('1');
});

it.each([
  ["for the room's patient", { patient_data: [{ userId: 106, displayName: 'Max' }] }, 106, 'Max'],
  ['for the only patient there is', {}, 105, 'Lily'],
])('writes %s', (_whom, room, caregiverUserid, caregiverDisplayname) => {
  // The user's own record names patient 105. A patient in the room's data takes precedence, and an
  // empty room falls back on 105.
  const mother = author({ caregiver_userid: 105, caregiver_displayname: 'Lily' });
  const routed = setUserMessageServerData(text, room, [], mother);
  expect(routed).toMatchObject({ caregiverUserid, caregiverDisplayname });
});

// In the last row the master tenant has an id, so the user's tenant is not the master itself. Its
// staff are included because three values agree: enabled, not master, and patients may chat across
// sites. The notification setting is missing from the master's config and becomes 0.
it.each<[Partial<UserData>, object]>([
  [{ masterEnabled: '0' }, { masterEnabled: 0, isMaster: 0, includeMasterStaffs: 0 }],
  [{ masterEnabled: '1' }, { masterEnabled: 1, isMaster: 1, includeMasterStaffs: 0 }],
  [
    {
      masterEnabled: '1',
      isMaster: '0',
      master_details: { id: 8 },
      master_config: { working_hour: '1' },
      config: { [ConfigKeys.flexSitePatientsCanChat]: '1' },
    },
    {
      isMaster: 0,
      masterTenantId: 8,
      includeMasterStaffs: 1,
      masterAllow24HourWorking: '1',
      masterStaffSmsNotificationEnabled: 0,
    },
  ],
])('routes to the master tenant of %j', (user, fields) => {
  expect(setUserMessageServerData(text, {}, [], author(user))).toMatchObject(fields);
});

it.each([
  ['0', [true, true]],
  ['1', [true, false]],
  ['2', [false, true]],
])('the filter %s shows messages and notices: %j', (filter, shown) => {
  // User 61 stands for a person's message and 0 for a system notice, so each pair reads as message
  // shown, notice shown.
  expect([61, 0].map((userId) => showIncomingMessage({ userId }, filter, 34))).toEqual(shown);
});

it('takes a room with nothing but notices for a new one', () => {
  // The user id arrives as the text "0" here and still has to count as a notice.
  expect(isFirstChat([{ id: 1, userid: '0' }])).toBe(true);
  expect(isFirstChat([{ id: 1, userid: '61' }])).toBe(false);
});
