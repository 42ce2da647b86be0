/*
 * Checks the answers of PermissionService against the real SharedService and PermissionStore,
 * filled through signIn. The cases vary one condition at a time: tenant, switch, group or
 * privilege.
 */
import { TestBed } from '@angular/core/testing';
import { ConfigKeys } from '../constants/config-keys';
import { Privileges } from '../constants/privileges';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { PermissionService } from './permission-service';
import { PermissionStore } from './permission-store';

const { chatWithClinician, chatWithPatients, chatWithMessageGroups } = Privileges;
const on = { [ConfigKeys.enableMsgCenter]: '1', [ConfigKeys.enableNursingAgencies]: '1' };
const nurse = { tenantId: 5, group: '2', config: on };
const patient = { ...nurse, group: '3' };

/**
 * Without a list of privileges the store is emptied, so such a case holds none.
 */
function signIn(user: Partial<UserData>, privileges: string[] = []) {
  TestBed.inject(SharedService).userData.set(user as UserData);
  TestBed.inject(PermissionStore).setPermissions(privileges);
  return TestBed.inject(PermissionService);
}

// Group '3' counts as a patient, for whom chatWithPatients is not enough. The last two rows hold a
// fitting privilege and still fail, one for want of a tenant id and the other for want of the
// switch.
it.each<[Partial<UserData>, string[], boolean]>([
  [nurse, [chatWithMessageGroups], true],
  [nurse, [], false],
  [patient, [chatWithPatients], false],
  [patient, [chatWithClinician], true],
  [{ ...nurse, tenantId: undefined }, [chatWithClinician], false],
  [{ ...nurse, config: {} }, [chatWithClinician], false],
])('decides who starts a chat: %j with %j', (user, privileges, expected) => {
  expect(signIn(user, privileges).showNewMessage()).toBe(expected);
});

// An empty text and an empty object both count as no agency; in the last row the agency is there
// but the switch is missing.
it.each([
  [{ id: 4 }, on, true],
  ['', on, false],
  [{}, on, false],
  [{ id: 4 }, {}, false],
])('knows the user of a nursing agency by %j', (nursing_agencies, config, expected) => {
  expect(signIn({ ...nurse, nursing_agencies, config }).isNursingAgencyUser()).toBe(expected);
});

// The text is split at the comma and trimmed, so " TagMessage" matches Privileges.tagMessage. The
// held "signMessage" differs from the value of Privileges.signMessage, and so grants nothing.
it('compares privilege names exactly, also in a comma-separated text', () => {
  const permissions = TestBed.inject(PermissionService);
  expect(permissions.userHasPermission(Privileges.signMessage)).toBe(false);
  TestBed.inject(PermissionStore).setPermissions('signMessage, TagMessage');
  expect(permissions.userHasPermission(Privileges.signMessage)).toBe(false);
  expect(permissions.userHasPermission(Privileges.tagMessage)).toBe(true);
});
