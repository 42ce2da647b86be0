/*
 * Tests the functions on recipients and bulk messages that need no service, using one shared list
 * of rows and one complete broadcast. Cases that need another message spread their fields over a
 * copy, so the shared one stays valid for the rest.
 */
import { BulkMessage, broadcastRequest, oneRowPerUser, validateMessageForm } from './bulk-message';
import { filterList, fromTagOrRole, fromUser, groupByRole, marked } from './recipients';

/**
 * Id 2 occurs as a tag and as a role, to show up any comparison by id alone. Night has '0' as its
 * role id and so counts as a tag.
 */
const rows = [
  { id: 2, tag_name: 'Caregiver' },
  { id: 3, tag_name: 'Night', vorabel_role_id: '0' },
  { id: 2, name: 'CareGiver', vorabel_role_id: '3' },
  { id: 4, name: 'Alternate Contact', vorabel_role_id: 3 },
].map(fromTagOrRole);
const bulk: BulkMessage = {
  kind: 'broadcast',
  recipients: rows,
  siteIds: [3, 7],
  subject: '',
  message: 'Hi',
  priorityId: 2,
  files: [],
};

it('keeps a tag and a role of the same id apart', () => {
  expect(marked(rows, [rows[2]!], true).map(({ checked }) => checked)).toEqual([
    false,
    false,
    true,
    false,
  ]);
  expect(broadcastRequest(bulk, 'en')).toMatchObject({
    selectedTags: [{ id: '2' }, { id: '3' }],
    selectedRoles: [{ id: '2' }, { id: '4' }],
    siteIds: '3,7',
  });
});

// The caregiver tag stays in both of the first cases, since only roles are hidden. The role is
// spelt `CareGiver`, so hiding it also needs a comparison that ignores case.
it.each([
  ['', true, 'Caregiver,Night,Alternate Contact'],
  ['', false, 'Caregiver,Night,CareGiver'],
  ['IGH', false, 'Night'],
])('shows for "%s" (alternate contacts: %s)', (search, hasAlternateContacts, names) => {
  expect(
    filterList(rows, search, hasAlternateContacts)
      .map(({ name }) => name)
      .join(),
  ).toBe(names);
});

it('groups users by role in the order of arrival, and marks groups by their users', () => {
  // The index serves as the user id: patients 0 and 2, nurse 1. Ticking from index 1 on leaves
  // patient 0 out, so that group is partly ticked and the nurses' group fully.
  const users = ['Patient', 'Nurse', 'Patient'].map((role, userid) =>
    fromUser({ userid, displayname: '', role }),
  );
  expect(groupByRole(marked(users, users.slice(1), true))).toMatchObject([
    { name: 'Patient', values: [{ id: 0 }, { id: 2 }], checked: false, partial: true },
    { name: 'Nurse', checked: true },
  ]);
});

// The first two cases lack more than one thing, and so fix the order of the checks. A masked
// message passes without sites.
it.each<[Partial<BulkMessage>, string | undefined]>([
  [{ recipients: [], message: '' }, 'VALIDATION_MESSAGES.REQUIRED_RECEPIENT'],
  [{ kind: 'masked', subject: ' ', message: '' }, 'VALIDATION_MESSAGES.REQUIRED_SUBJECT'],
  [{ message: '  ' }, 'VALIDATION_MESSAGES.REQUIRED_MESSAGE'],
  [{ siteIds: [] }, 'VALIDATION_MESSAGES.SITE_REQUIRED'],
  [{ kind: 'masked', subject: 'Hi', siteIds: [] }, undefined],
  [{}, undefined],
])('checks a message with %j', (fields, problem) => {
  expect(validateMessageForm({ ...bulk, ...fields }, true)).toBe(problem);
});

it('asks nobody for a site who has nothing to choose from', () => {
  expect(validateMessageForm({ ...bulk, siteIds: [] }, false)).toBeUndefined();
});

it('notifies each user once', () => {
  // The third reply is user 1 again, with the id as a string; the row with message 5 came first
  // and is kept.
  const replies = [{ userid: 1, message_id: 5 }, { userid: 2 }, { userid: '1', message_id: 6 }];
  expect(oneRowPerUser(replies)).toEqual(replies.slice(0, 2));
});
