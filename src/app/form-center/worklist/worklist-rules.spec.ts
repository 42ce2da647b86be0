/*
 * Checks the rules behind the form worklists without any server: how a row is named and completed,
 * which swipe buttons a viewer gets, and what is asked for one page. Each part is a table of cases
 * run against the plain functions or a `FormService` made directly, with small builders supplying
 * the viewer and the row. The viewer is the same shape for buttons and requests, so both parts
 * share one builder. Ids and flags appear as text in some cases and as numbers in others, because
 * the rules must accept both.
 */
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { ConfigKeys } from '../../core/constants/config-keys';
import { Privileges } from '../../core/constants/privileges';
import { FormService } from './form-service';
import type { FormWorklistRow } from './form-worklist-item';
import { showFormSwipeButton } from './swipe-buttons';
import { worklistRequest } from './worklist-query';

/**
 * One list answers both the config and the permission check, so a case simply names the keys and
 * privileges it needs. The user's id 34 is what `fromId` and `recipient_id` are compared with
 * below.
 */
function asker(group: string, ...held: string[]) {
  const has = (name: string) => held.includes(name);
  const user = { userId: 34, group, mySites: [{ id: 7 }, { id: 9 }], nursing_agencies: '3,4' };
  return { user, isEnableConfig: has, userHasPermission: has };
}

/**
 * The case's fields are spread last and so win over the defaults. 'Maria' and 'Ann' are the names
 * that the expected results are built from.
 */
const row = (fields: Partial<FormWorklistRow>): FormWorklistRow => ({
  ...{ id: 1, sent_id: 1, form_id: 503, form_name: 'Check', recipient_id: 61 },
  ...{ patientName: 'Maria', createdUser: 'Ann', ...fields },
});

describe('worklist rows', () => {
  const service = new FormService();

  // The text 'null' counts as no name. With `facing_new` 2, a name equal to the creator's ('Ann')
  // is suppressed, to a single blank for a draft but to nothing for a pending row. A
  // `caregiver_userid` of '0' means no caregiver, so 'Maria' stands alone.
  it.each<[string, Partial<FormWorklistRow>, string]>([
    ['draft', { patientName: 'null' }, ''],
    ['draft', { caregiver: 1, original_patient_displayname: 'George' }, 'George (Maria)'],
    ['draft', { facing_new: '2', patientName: 'Ann' }, ' '],
    ['pending', { facing_new: 2, caregiver_displayname: 'Ann' }, ''],
    ['pending', { facing_new: 2, caregiver_displayname: 'George' }, 'George'],
    ['pending', { caregiver_userid: 62, caregiver_displayname: 'George' }, 'George (Maria)'],
    ['pending', { caregiver_userid: '0' }, 'Maria'],
  ])('names the patient of a %s row %j', (status, fields, name) => {
    expect(service.patientName(row(fields), status)).toBe(name);
  });

  it('takes the time of its tab, and fills in what the server leaves out', () => {
    // The two times differ, so the result shows which was read: 9 for the draft tab, 5 for the
    // pending one.
    const response = [row({ senton: 5, updatedtimestamp: 9, siteId: '7', unreadCount: '1' })];
    expect(service.generalizeResponse({ response }, 'draft-forms', 'draft')[0].time).toBe(9);
    expect(service.generalizeResponse({ response }, 'pending-forms', 'pending')).toMatchObject([
      { time: 5, siteId: 7, isRead: false, associated_user_id: 0, caregiver_displayname: ' ' },
    ]);
    expect(service.generalizeResponse({}, 'pending-forms', 'pending')).toEqual([]);
  });
});

describe('swipe buttons', () => {
  const { cancelForms, cancelCompletedArchivedForms: cancelDone } = Privileges;

  // Group '3' differs from group '2': it gets no reminder, cannot cancel a pending form even with
  // the privilege, and cannot restore a row whose `admin_archived` is 1.
  it.each([
    ['reminder', asker('2'), { fromId: '34' }, true],
    ['reminder', asker('2'), { fromId: 35 }, false],
    ['reminder', asker('2'), { fromId: 34, allow_edit: 1 }, false],
    ['reminder', asker('3'), { fromId: 34 }, false],
    ['cancel', asker('2', cancelForms), { formStatus: 'pending' }, true],
    ['cancel', asker('2', cancelForms), { formStatus: 'pending', allow_edit: '1' }, false],
    ['cancel', asker('3', cancelForms), { formStatus: 'pending' }, false],
    ['cancel', asker('2', cancelForms), { formStatus: 'completed' }, false],
    ['cancel', asker('3', cancelDone), { formStatus: 'archived' }, true],
    ['restore', asker('3'), { admin_archived: 0 }, true],
    ['restore', asker('3'), { admin_archived: 1 }, false],
    ['restore', asker('2'), { admin_archived: 1 }, true],
    ['archive', asker('2'), { recipient_id: '34', facing_new: '2' }, false],
    ['archive', asker('2'), { recipient_id: '34', facing_new: '1' }, true],
  ] as const)('case %# decides on %s', (action, viewer, fields, isShown) => {
    // Only one action is passed, so the first button is the one under test.
    expect(showFormSwipeButton(fields, [action], viewer)[0].show).toBe(isShown);
  });
});

describe('the request for a page', () => {
  it('orders each tab by its own time', () => {
    const tabs = ['pending-forms', 'completed-forms', 'archived-forms', 'draft-forms'] as const;
    const orders = tabs.map((formType) => worklistRequest(asker('2'), { formType }).extraParams);
    // Arrays are matched by position and length, so the expected objects must keep the order of
    // `tabs`.
    expect(orders).toMatchObject([
      { orderData: 'sentOn', pending: true, archived: false },
      { orderData: 'modifiedOn', completed: true },
      { orderData: 'deletedOn', pending: false, archived: true },
      { orderData: 'modifiedOn', draft: true, filterType: 'all' },
    ]);
  });

  it('asks elsewhere for shared drafts', () => {
    const sharing = asker('2', ConfigKeys.enableCollaborateEdit, ConfigKeys.enableSftp);
    const { endpoint, extraParams } = worklistRequest(sharing, { formType: 'draft-forms' });
    expect(endpoint).toBe(ApiEndpoints.getAllTaggedForms);
    expect(extraParams).toMatchObject({
      orderData: 'sentOn',
      isScheduled: 'all',
      enableSftpIntegration: true,
    });
    // `toMatchObject` ignores extra keys, so the missing filter needs a check of its own.
    expect(extraParams).not.toHaveProperty('filterType');
  });

  // With no site chosen, group '2' sends all of its own, 7 and 9. Group '3' sends none, even when
  // 9 is chosen.
  it.each([
    ['2', [], '7,9'],
    ['2', [9], '9'],
    ['3', [9], undefined],
  ])('sends for group %s and the sites %j: %s', (group, siteIds, sent) => {
    const { extraParams } = worklistRequest(asker(group), { formType: 'pending-forms', siteIds });
    expect(extraParams['siteIds']).toBe(sent);
  });
});
