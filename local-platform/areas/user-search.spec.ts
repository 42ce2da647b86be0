/*
 * Checks the user search function by function, without a server: who is found, how contacts and
 * caregivers are listed, and how the result is cut into pages. Each test builds a new world, so
 * people added in one do not show up in another.
 */
import { addContact, addPatient, addStaff, addVirtualPatient } from '../world/builders';
import { World } from '../world/world';
import { findUsers, pageOf, patientsMeant, userRow } from './user-search';

const [nurse, scheduler, pharmacist, disabled] = [34, 35, 36, 37];
const [maria, george, discharged, caregiver, partner] = [61, 62, 64, 71, 81];
const [virtual, ofOtherSite] = [1, 2];
/**
 * Only these ids are compared, so a row does not fail over other people in the world. The expected
 * lists follow the order here, not the order of the search.
 */
const watched = [1, 2, 34, 35, 36, 37, 61, 62, 64, 71, 81];

/**
 * Both queries name the same role; excludeRoleId alone turns it from "only this group" into "all
 * but this group".
 */
const colleagues = { roleId: '3', excludeRoleId: 'true' };
const patients = { roleId: '3', excludeRoleId: 'false' };

it.each([
  ['all but patients', nurse, colleagues, [nurse, scheduler, pharmacist, partner]],
  [
    'staff alone, without oneself',
    nurse,
    { ...colleagues, optionShow: 'staff', excludeLogginedUser: '34' },
    [scheduler, pharmacist],
  ],
  ['colleagues of a site, no disabled ones', nurse, { ...colleagues, siteIds: '12' }, [scheduler]],
  ['partners', nurse, { roleId: '20', excludeRoleId: 'false' }, [partner]],
  ['patients of one’s own sites', nurse, patients, [maria, george, caregiver]],
  ['nobody at a foreign site', nurse, { ...patients, siteIds: '12' }, []],
  ['no discharged patient', scheduler, { ...patients, siteIds: '12' }, [ofOtherSite]],
  ['virtual ones', pharmacist, { ...patients, needVirtualPatients: 'true' }, [virtual, maria]],
  [
    'a caregiver by the patient’s name',
    nurse,
    { ...patients, searchKeyword: 'whitlock, GEO' },
    [george, caregiver],
  ],
  ['no patient for a patient', maria, patients, []],
  ['her own site’s staff for a patient', george, colleagues, [nurse, scheduler]],
])('finds %s', (_what, userId, query, expected) => {
  const world = new World();
  // The two added people give the rows a person without an account at site 7 and a patient at site
  // 12, where the nurse finds no patients.
  addVirtualPatient(world, { id: virtual, siteIds: [7] });
  addPatient(world, { id: ofOtherSite, siteIds: [12] });
  const found = findUsers(world, world.person(userId), query).map(({ id }) => id);
  expect(watched.filter((id) => found.includes(id))).toEqual(expected);
  expect(found).not.toContain(disabled);
  expect(found).not.toContain(discharged);
});

it('lists active alternate contacts with their patient, and not by themselves', () => {
  const world = new World();
  const patient = addPatient(world, { lastName: 'Quirin' });
  const active = addContact(world, [patient], { lastName: 'Quirin' });
  // The second contact is there to be left out: only the active one may appear in the patient's
  // row.
  addContact(world, [patient]).contact!.status = 'inactive';
  // The patient and the active contact share a surname, so the keyword fits both, and only the
  // rule about contacts keeps the second from a row of its own.
  const found = findUsers(world, world.person(nurse), { ...patients, searchKeyword: 'quirin' });
  expect(found.map((person) => userRow(world, person))).toMatchObject([
    { userId: String(patient.id), alternateContacts: [{ userId: String(active.id) }] },
  ]);
});

it.each([
  ['Chen', [105, 106]],
  ['max', [106]],
])('finds a father of two by "%s" for %j', (keyword, expected) => {
  const world = new World();
  // The keyword is tried on the father together with one child at a time, so "max" keeps 106
  // alone, while "Chen" fits both pairs.
  const found = patientsMeant(world, world.person(nurse), world.person(72), keyword);
  expect(found.map((patient) => patient?.id)).toEqual(expected);
});

it('lists namesakes once each, over pages of twenty', () => {
  const world = new World();
  // With equal names only the id decides the order. Rows in an unstable order could appear on two
  // pages or on none, which the comparison of all pages with the ids would show.
  const ids = Array.from({ length: 45 }, () => addStaff(world, { firstName: 'Quirin' }).id);
  const query = { ...colleagues, searchKeyword: 'quirin' };
  const found = findUsers(world, world.person(nurse), query);
  const pages = ['0', '1', '2'].map((pageCount) => pageOf(found, { pageCount }));
  expect(pages.map(({ length }) => length)).toEqual([20, 20, 5]);
  expect(pages.flat().map(({ id }) => id)).toEqual(ids);
});
