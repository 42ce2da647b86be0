/*
 * Checks that a patient's draft ends up with what the server holds about them. One test builds an
 * entry from a handed-over record, lays the stored patient over it and compares the whole form;
 * the other searches the GraphQL query for the fields that this merge relies on. Both use the same
 * `stored` record, once as data and once as the list of field names.
 */
import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Kind, parse, visit } from 'graphql';
import { AppConstants } from '../../core/constants/app-constants';
import { GraphqlDocuments } from '../../core/graphql/graphql-documents';
import { type PatientRecord, patientContextOf } from '../../patients';
import { HandedPatient, PatientDraft, StoredPatient, withStored } from './patient-drafts';
import { PatientEntry } from './patient-entry';

/** No value is an empty form's, so none can get lost unseen. */
const zoe: PatientDraft = {
  firstName: 'Zoe',
  lastName: 'Abbott',
  dob: '03/07/1950',
  countryIsoCode: 'ca',
  mobile: '4165550199',
  email: 'zoe@mail.test',
  userName: 'zoe@mail.test',
  isUserameSameAsEmail: true,
  zipCode: '10001',
  mrnForPatient: 'MR-9',
  siteIds: [7, 9],
  tags: [{ tagId: 601, tagName: '' }],
  enableSmsNotifications: false,
  enableEmailNotifications: false,
  // These two are about the invitation, not the patient.
  isCaregiverSignup: false,
  showPrefilled: false,
};

const row: PatientRecord = {
  userid: 9,
  tenantid: 5,
  firstname: 'Zoe',
  lastname: 'Abbott',
  displayname: 'Zoe Abbott',
  dob: '1950-03-07',
  email: 'zoe@mail.test',
  username: 'zoe@mail.test',
  country_code: '+1',
  countryIsoCode: 'ca',
  mobile: '4165550199',
  zip: '10001',
  mrn: 'MR-9',
  siteIds: '7,9',
  userTags: '601',
};

/**
 * `Required` makes the compiler insist on each optional key, so a field added to `StoredPatient`
 * must be added here and is then demanded of the query too.
 */
const stored: Required<StoredPatient> = {
  id: 9,
  firstName: 'Zoe',
  lastName: 'Abbott',
  dateOfBirth: '1950-03-07T00:00:00Z',
  mobile: '4165550199',
  zip: '10001',
  patientIdentity: { IdentityValue: 'MR-9' },
  siteId: '7,9',
  password: null,
  enableSmsNotifications: 0,
  enableEmailNotifications: 0,
};

/**
 * This type sets `inputDisable`, so `withStored` takes name, birth date, mobile and zip from
 * `stored` instead of the draft.
 */
const contactsPatient = {
  ...patientContextOf(row, 5).patientNewInfo,
  type: AppConstants.userCaregiver,
};

// A save replaces all that it sends: what is missing here, the server would lose.
it.each<[string, HandedPatient, boolean]>([
  ['from the search', row, false],
  ['from the contact list, for whom a contact is invited', contactsPatient, true],
])('a patient who comes %s has all that is stored', (_from, record, isCaregiverSignup) => {
  const injector = TestBed.inject(Injector);
  const entry = new PatientEntry({ isInvitePage: true, record }, injector, () => undefined);
  // The record alone gives no sites: `siteIds` starts empty, and '7,9' becomes [7, 9] only here.
  // The 0 flags likewise turn off two switches that start as on.
  entry.fillPatient((draft) => withStored(draft, stored, entry.inputDisable));
  expect(entry.invitePatientForm().value()).toEqual({ ...zoe, isCaregiverSignup });
});

it('asks the server for each stored value: one that did not come would be emptied by the next save', () => {
  const asked: string[] = [];
  visit(parse(GraphqlDocuments.getPatientDetails), {
    Field: ({ name, selectionSet }) => {
      if (name.value !== 'patientUsers') return;
      for (const field of selectionSet?.selections ?? [])
        if (field.kind === Kind.FIELD) asked.push(field.name.value);
    },
  });
  // The query may ask for more. Only direct children of `patientUsers` are collected, so
  // `patientIdentity` counts by its own name.
  expect(asked).toEqual(expect.arrayContaining(Object.keys(stored)));
});
