/*
 * Tests the rules of the profile page as tables of cases: which parts a user sees, what bars a
 * save, what the update sends, what is kept afterwards and which passwords are allowed. Most of
 * them call plain functions; only the schema needs a form and so an injection context. The cases
 * build on one staff member and one patient, and each row spreads its differences over them, so a
 * change to these two reaches nearly all the tables.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { isAllowedPassword } from './password/password-rule';
import { ProfileDraft, draftOf, savedFields, updateRecord } from './profile-draft';
import { profileSchema } from './profile-schema';
import type { ProfileUser } from './profile-user';
import { ProfileView, associatedPatientFacts, profileView } from './profile-view';

/**
 * Fixed, so that the expected UTC times don't depend on the machine that runs the tests.
 */
const zone = 'America/New_York';
const imagePrefix = 'data:image/png;base64,';
/**
 * Builds a config in which the given keys are switched on, each with the text '1'.
 */
const on = (...keys: ConfigKeys[]) => Object.fromEntries(keys.map((key) => [key, '1']));

/**
 * The cast allows a record with just the fields the tests need. The user name has several parts on
 * purpose: the password cases look for 'wong' and 'clinic' in it.
 */
const nurse = {
  group: String(AppConstants.staffGroupId),
  displayName: 'Nurse Ann',
  firstName: 'Ann',
  secondName: 'Lee',
  username: 'a.lee-wong@clinic.test',
  mySites: [{ id: 3 }],
  config: {},
} as ProfileUser;
const patient = { ...nurse, group: String(AppConstants.patientGroupId), zip: '10004' };
/**
 * Two sites and the setting for several sites. The view cases also use the config alone, to show
 * that the setting does nothing for staff of one site.
 */
const ofTwoSites = { mySites: [{ id: 3 }, { id: 7 }], config: on(ConfigKeys.enableMultiSite) };
const joinedNames = {
  config: { [ConfigKeys.patientNameDisplay]: AppConstants.patientnameDisplay },
};
const staffSwitches = on(ConfigKeys.staffMsgSmsNotification, ConfigKeys.enableEmailStaff);
/**
 * The two lists hold different ids, so an expected 1 or 2 tells which of them was used.
 */
const lookedAfter = {
  associated_user: [{ patientId: 1 }],
  alternate_contact_patient: [{ patientId: 2, userId: 2, displayName: 'Bo' }],
};
const contactWorkflow = {
  [ConfigKeys.defaultPatientsWorkflow]: AppConstants.workflowAlternateContact,
};

// Each row names only the view's fields that matter to it; `toMatchObject` ignores the rest.
it.each<[string, ProfileUser, Partial<ProfileView>]>([
  ['staff', nurse, { showsBirthDate: false, showsZip: false, showsSms: false }],
  ['staff of one site', { ...nurse, config: ofTwoSites.config }, { showSiteSelection: false }],
  ['staff of two sites', { ...nurse, ...ofTwoSites }, { showSiteSelection: true }],
  ['a patient of two sites', { ...patient, ...ofTwoSites }, { showSiteSelection: false }],
  ['staff where names are joined', { ...nurse, ...joinedNames }, { displayNameFieldStatus: true }],
  ['a patient there', { ...patient, ...joinedNames }, { displayNameFieldStatus: false }],
  ['a patient', patient, { showsBirthDate: true, showsZip: true, isZipLocked: true }],
  ['a patient without a zip', { ...patient, zip: '' }, { showsZip: true, isZipLocked: false }],
  [
    'a caregiver',
    { ...patient, ...lookedAfter, caregiver_userid: '1', caregiver_dob: '11/21/1943' },
    { showsBirthDate: false, showsZip: false, associatedUsers: [{ patientId: 1 }] },
  ],
  [
    'an alternate contact',
    { ...patient, ...lookedAfter, config: contactWorkflow },
    { associatedUsers: [{ patientId: 2 }] },
  ],
  ['staff with contacts', { ...nurse, alternate_contacts: [{}] }, { alternateContacts: [] }],
  ['notified staff', { ...nurse, config: staffSwitches }, { showsSms: true, showsEmail: true }],
  [
    'a patient where only staff are notified',
    { ...patient, config: staffSwitches },
    { showsSms: false, showsEmail: false },
  ],
])('the page of %s', (_who, user, view) => {
  expect(profileView(user)).toMatchObject(view);
});

it.each([
  [false, ['Bo Q', 'bo', 'q', '', 'user@mail.test']],
  [true, ['Bo', 'Q', 'Son']],
])('lists a patient without a birth date or number (contact workflow: %s)', (isContact, values) => {
  // The entry has both spellings of the name keys, with values that differ in case: 'bo' comes
  // from `firstname` and 'Bo' from `firstName`. The result thus shows which set was read.
  const entry = {
    ...{ displayname: 'Bo Q', firstname: 'bo', lastname: 'q', username: 'user@mail.test' },
    ...{ firstName: 'Bo', lastName: 'Q', relation: 'Son' },
  };
  expect(associatedPatientFacts(entry, isContact).map(({ value }) => value)).toEqual(values);
});

/**
 * The draft as it would be read from this user, with the fields the user then altered.
 */
const edited = (user: ProfileUser, change: Partial<ProfileDraft>) => ({
  ...draftOf(user, zone),
  ...change,
});
/**
 * Incomplete on purpose: the message is blank although a start date is given.
 */
const absence = { ...draftOf(nurse, zone).absence, statusMessage: ' ', startDate: '2025-03-01' };
/**
 * An absence that ended in the past. The cases below show that it may stay as stored or have its
 * message cleared, but can't be switched on or reworded.
 */
const backFromSummer = {
  ...nurse,
  oooInfo: { message: 'At sea', endDateTime: '2025-07-10T21:00:00Z' },
} as ProfileUser;
const summer = draftOf(backFromSummer, zone).absence;

// The last column is the second part of the message key, or undefined where nothing bars the save.
// Rows with two faults fix the order: a blank name comes before a bad phone number, and missing
// sites before an incomplete absence. A stored value is let through if left alone: '12345' fails
// when typed but passes when it was already the user's number, and so does the user name 'annlee',
// which is no address.
it.each<[ProfileUser, Partial<ProfileDraft>, string | undefined]>([
  [nurse, { phone: '' }, undefined],
  [nurse, { displayName: '  ', phone: 'x' }, 'REQUIRED_TEXT'],
  [nurse, { phone: '555 0100' }, 'PLEASE_ENTER_VALID_MOBILE_NUMBER'],
  [nurse, { phone: '12345' }, 'PLEASE_ENTER_VALID_MOBILE_NUMBER'],
  [{ ...nurse, mobile: '12345' }, {}, undefined],
  [patient, { zip: '' }, undefined],
  [{ ...patient, secondName: '' }, {}, undefined],
  [{ ...patient, ...joinedNames, zip: '' }, { zip: ' ' }, 'INVALID_ZIP'],
  [{ ...patient, ...joinedNames, caregiver_userid: 1 }, { zip: '' }, undefined],
  [{ ...nurse, ...ofTwoSites }, { selectedSiteIds: [], absence }, 'SITE_REQUIRED'],
  [nurse, { absence }, 'OUT_OF_OFFICE_REQUIRED'],
  [backFromSummer, {}, undefined],
  [backFromSummer, { absence: { ...summer, enableOutOfOffice: true } }, 'OUT_OF_OFFICE_OVER'],
  [backFromSummer, { absence: { ...summer, statusMessage: 'Skiing' } }, 'OUT_OF_OFFICE_OVER'],
  [backFromSummer, { absence: { ...summer, statusMessage: '' } }, undefined],
  [nurse, { name: 'ann@' }, 'INVALID_EMAIL'],
  [{ ...nurse, username: 'annlee' }, {}, undefined],
])('the first thing that bars a save, %#', (user, change, problem) => {
  const rules = profileSchema(
    () => user,
    () => profileView(user),
    zone,
  );
  // `form` injects what it needs, so it can't be called outside an injection context.
  const profile = TestBed.runInInjectionContext(() => form(signal(edited(user, change)), rules));
  // 'VALIDATION_MESSAGES.SITE_REQUIRED' gives 'SITE_REQUIRED'. With no error the chain ends in
  // undefined, which is what the passing rows expect.
  expect(profile().errorSummary()[0]?.message?.split('.')[1]).toBe(problem);
});

const ofTwo = { ...nurse, ...ofTwoSites };
/**
 * The same user serves as the page's record and as the server's latest one.
 */
const updateOf = (user: ProfileUser, change: Partial<ProfileDraft>) =>
  updateRecord(edited(user, change), user, profileView(user), zone);

// Some results need working out. 09:00 on 1 March in New York is 14:00 UTC, as winter time is five
// hours behind. Choosing site 7 of 3 and 7 sends '7', but choosing both sends an empty text. A
// drawn signature loses its data URL prefix, and one equal to the saved signature is sent as
// empty. A ZIP code is trimmed and sent only if the record had none, so the patient with '10004'
// sends no such field.
it.each<[string, ProfileUser, Partial<ProfileDraft>, object]>([
  ['joined names', { ...patient, ...joinedNames }, {}, { displayName: 'Ann Lee' }],
  ['one of two sites', ofTwo, { selectedSiteIds: [7] }, { defaultSitesFilter: '7' }],
  ['all sites', ofTwo, { selectedSiteIds: [3, 7] }, { defaultSitesFilter: '' }],
  ['the tone', nurse, { selectedNotification: 'Chime' }, { notificationSoundName: 'chime' }],
  [
    'switches',
    { ...nurse, enable_sms_notifications: '1', enable_email_notifications: '1' },
    { enableSmsNotification: false },
    { enableSmsNotifications: 0, enableEmailNotifications: 1, enableAutoHideWebNotifications: 0 },
  ],
  [
    'a country that shares its dial code',
    { ...nurse, countryCode: '+1', countryIsoCode: 'ca', mobile: '0123' },
    {},
    { countryCode: '+1', countryIsoCode: 'ca', mobile: '0123' },
  ],
  [
    'the start of an absence in UTC',
    nurse,
    { absence: { ...absence, startTime: '09:00' } },
    { outOfOfficeInfo: { startDateTime: '2025-03-01T14:00:00Z', endDateTime: '' } },
  ],
  [
    'a new signature',
    { ...nurse, savedUserSignature: 'old' },
    { drawnSignature: `${imagePrefix}new`, useSavedSign: true },
    { encodedUserSignature: 'new', useSavedSign: true },
  ],
  [
    'no signature that was saved while signing',
    { ...nurse, savedUserSignature: `${imagePrefix}old` },
    { drawnSignature: `${imagePrefix}old` },
    { encodedUserSignature: '' },
  ],
  ['a missing ZIP code', { ...patient, zip: null }, { zip: '10004 ' }, { zip: '10004' }],
  ['no other', patient, {}, expect.not.objectContaining({ zip: expect.anything() })],
])('the update sends %s', (_what, user, change, fields) => {
  expect(updateOf(user, change)).toMatchObject(fields);
});

// In the first row the sign-in name is the address in other letter case, and it still follows the
// new address. In the second it is a separate name and stays.
it.each([
  ['A.Lee-Wong@clinic.test', 'a@b.test'],
  ['annlee', 'annlee'],
])('who signed in as %s has the name %s after a new address', (userName, name) => {
  const user = { ...patient, userName, zip: '' };
  const update = updateOf(user, { name: 'a@b.test', zip: '10004' });
  // Lays the saved fields over the old record, so fields that `savedFields` leaves out keep their
  // old values.
  const saved = { ...user, ...savedFields(update, user, false) };
  expect(saved).toMatchObject({ userName: name, username: 'a@b.test', zip: '10004' });
});

it('leaves an unchanged signature alone, and keeps country and address for the next visit', () => {
  const user = {
    ...nurse,
    userName: nurse.username,
    savedUserSignature: 'old',
    useSavedSign: true,
  };
  const countryDetails = { name: 'Ireland', dialCode: '+353', code: 'ie' };
  // Nothing was drawn, so the signature goes out as an empty text. `savedFields` then leaves it
  // out even though it is told that the server kept one, and 'old' remains.
  const update = updateOf({ ...user, countryIsoCode: 'ca' }, { countryDetails, name: 'a@b.test' });
  // The switch equals the stored one, so the key must be absent and not merely undefined.
  expect(update).not.toHaveProperty('useSavedSign');
  expect({ ...user, ...savedFields(update, user, true) }).toMatchObject({
    savedUserSignature: 'old',
    useSavedSign: true,
    countryIsoCode: 'ie',
    username: 'a@b.test',
    userName: 'a@b.test',
    enable_sms_notifications: '0',
  });
});

// Nine characters pass and eight fail, and a capital letter is needed. Parts of the user name and
// the first name are found whatever their case: 'WONG', 'Clinic', 'JOY'. The last row has empty
// and blank names and a user name made mostly of delimiters. Every text contains the empty one, so
// empty pieces must not count as a match, or no password would be allowed.
it.each([
  ['Pump-4ever', {}, true],
  ['Pump-4evr', {}, true],
  ['Pump-4ev', {}, false],
  ['pump-4ever', {}, false],
  ['Pump-4-WONG', {}, false],
  ['Pump-4-Clinic', {}, false],
  ['Pump-4-JOY', { firstName: 'Joy' }, false],
  ['Pump-4ever', { username: '.zz..y@', firstName: '', secondName: ' ' }, true],
])('the password %s of %j is allowed: %s', (password, names, isAllowed) => {
  expect(isAllowedPassword(password, { ...nurse, ...names })).toBe(isAllowed);
});
