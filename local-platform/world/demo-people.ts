/*
 * Builds everybody in the demo clinic's world: staff, patients, relatives and partners. Some
 * people are spelled out in full, others come from short rows or helpers that derive address and
 * number from name and id. The factories of `people` add role, group and account defaults, and the
 * joined list then gets sign-up and sign-in dates from each person's position in it. Ids tie the
 * groups together, since relatives name their patients by id.
 */
import { AppConstants } from '../../src/app/core/constants/app-constants';
import { linkedBranches } from './clinic';
import { daysAgo } from './clock';
import {
  alternateContact,
  caregiver,
  isPatient,
  partner,
  patient,
  schedulerPrivileges,
  staff,
  virtual,
  type Person,
} from './people';

/** Everybody whom the demo clinic knows. */
export function demoPeople(): Person[] {
  // History is added to the joined list, not to each group, because it depends on the index there.
  // Another person among the staff shifts the dates of everybody who follows.
  return [...demoStaff(), ...demoPatients(), ...demoRelatives(), ...demoPartners()].map(
    withHistory,
  );
}

/**
 * Fills in only what a person lacks: `person` is spread last, so its own values win. That holds
 * for an explicit `undefined` too, which is how Tessa Whiting ends up without the `mrn` made here.
 */
function withHistory(person: Person, index: number): Person {
  // Every fifth position stays without a last login even if active, so Priya Nair at index 4 has
  // an account but no sign-in.
  const hasSignedIn = person.account === 'active' && index % 5 !== 4;
  const { enroll, userCenter } = AppConstants.duplicateUserRegType;
  // Each position is five days newer: index 0 was created 400.1 days ago, index 10 350.1. From
  // index 81 on, the date would lie in the future. Logins spread over 0.3 to 8.3 days ago.
  return {
    createdAt: daysAgo(400.1 - index * 5),
    ...(hasSignedIn && { lastLoginAt: daysAgo(0.3 + (index % 9)) }),
    ...(isPatient(person) && {
      mrn: `MR-${1000 + person.id}`,
      registrationType: person.account === 'none' ? userCenter : enroll,
    }),
    ...person,
  };
}

function named(id: number, name: string, siteIds: number[], domain = 'mail.test') {
  const [firstName, lastName] = name.split(' ');
  const username = `${firstName}.${lastName}@${domain}`.toLowerCase().replace("'", '');
  return { id, username, firstName, lastName, siteIds };
}

/** From the range that is kept free for fiction. */
function mobileOf(id: number): string {
  // Only the last two digits of the id count, so 101 gives +16465550101. Ids that are a hundred
  // apart would share a number.
  return `+164655501${String(id % 100).padStart(2, '0')}`;
}

function demoStaff(): Person[] {
  // `role` is spread after the name, so it can replace anything; without it the defaults of
  // `staff` make a nurse.
  const colleague = (id: number, name: string, siteIds: number[], role: Partial<Person> = {}) =>
    staff({ ...named(id, name, siteIds, 'larkfield.test'), ...role });
  const pharmacist = { roleId: 5, roleName: 'Pharmacist' };
  return [
    staff({
      id: 34,
      username: 'ann.lee@larkfield.test',
      firstName: 'Ann',
      lastName: 'Lee',
      siteIds: [7, 9],
      mobile: '+12125550134',
    }),
    staff({
      id: 35,
      username: 'tom.okafor@larkfield.test',
      firstName: 'Tom',
      lastName: 'Okafor',
      roleId: 4,
      roleName: 'Scheduler',
      privileges: schedulerPrivileges,
      siteIds: [7, 9, 12],
    }),
    staff({
      id: 36,
      username: 'ruth.varga@larkfield.test',
      firstName: 'Ruth',
      lastName: 'Varga',
      roleId: 5,
      roleName: 'Pharmacist',
      siteIds: [7],
      identity: { id: 'ruth' },
    }),
    staff({
      id: 37,
      username: 'sam.brandt@larkfield.test',
      firstName: 'Sam',
      lastName: 'Brandt',
      siteIds: [12],
      account: 'disabled',
    }),
    colleague(38, 'Priya Nair', [7, 9]),
    colleague(39, 'Daniel Kim', [9, 12]),
    colleague(40, 'Grace Mbeki', [12]),
    colleague(41, 'Omar Haddad', [7, 9, 12], pharmacist),
    colleague(42, 'Helen Strand', [7, 9, 12], { roleId: 6, roleName: 'Physician' }),
    virtual(colleague(43, 'Colin Frey', [7])),
  ];
}

/**
 * A patient in short form. An empty `born` means that no date of birth is known, and `own`
 * overrides whatever is derived from the other columns, such as the second James Carter's
 * username, which would otherwise equal the first one's.
 */
type PatientRow = [
  name: string,
  born: string,
  gender: 'F' | 'M',
  siteId: number,
  own?: Partial<Person>,
];

/**
 * With neither address nor number, `channelOf` finds no way to notify them. The username is empty
 * rather than undefined because `emailOf` searches it as a string.
 */
const unreachable = { username: '', mobile: undefined };
/**
 * Replaces the placeholder site 0 of its rows with no site at all, so no staff member can read
 * these patients by a shared site.
 */
const ofLinkedBranch = { branchId: linkedBranches[0].id, siteIds: [] };

/** Their ids begin at 101. Many names begin with "Whit", so that a search runs over a page. */
const enrolledPatients: PatientRow[] = [
  ['James Carter', '04/12/1958', 'M', 7],
  ['James Carter', '10/03/1981', 'M', 9, { username: 'jim.carter@mail.test' }],
  ['Nora Whitaker', '01/01/1960', 'F', 7],
  ['Henry Whitman', '08/19/1947', 'M', 7, { siteIds: [7, 9] }],
  ['Lily Chen', '05/14/2016', 'F', 7],
  ['Max Chen', '02/29/2020', 'M', 7],
  ['Edith White', '12/31/1939', 'F', 9],
  ['Samuel Whitfield', '07/04/1966', 'M', 12],
  ['Aisha Bello', '03/22/1988', 'F', 9],
  ["Patrick O'Neill", '11/09/1952', 'M', 7],
  ['Rosa Delgado', '06/17/1945', 'F', 12],
  ['Victor Petrov', '09/28/1973', 'M', 9, { optedOutOf: ['sms'] }],
  ['Hannah Whitby', '02/11/1992', 'F', 9],
  ['Kenji Sato', '01/26/1955', 'M', 7],
  ['Beatrice Adler', '10/15/1941', 'F', 12],
  ['Malik Johnson', '05/05/1979', 'M', 7],
  ['Clara Whitmore', '08/08/1964', 'F', 7],
  ['Frank Novak', '12/02/1949', 'M', 9],
  ['Sunita Rao', '04/29/1968', 'F', 12],
  ['Peter Whitcomb', '03/13/1957', 'M', 0, ofLinkedBranch],
];

/** Their ids begin at 131. */
const virtualPatients: PatientRow[] = [
  ['Alice Whitney', '07/23/1953', 'F', 7],
  ['Oscar Whitehead', '', 'M', 9],
  ['Dorothy Lang', '02/06/1936', 'F', 7, unreachable],
  ['Miguel Torres', '09/10/1984', 'M', 9, { username: '' }],
  ['Agnes Whitlow', '11/30/1944', 'F', 12, { mobile: undefined }],
  ['Ravi Menon', '06/01/1976', 'M', 7],
  ['Irene Kowalski', '01/18/1951', 'F', 9, { optedOutOf: ['email', 'sms'] }],
  ['Louis Bernard', '10/27/1962', 'M', 12],
  ['Tessa Whiting', '04/03/1990', 'F', 7, { mrn: undefined }],
  ['Vera Whitworth', '05/25/1948', 'F', 0, ofLinkedBranch],
];

/**
 * Ids follow from the order of the rows, and relatives refer to them (103, 105, 106, 131, 133), so
 * new rows belong at the end. More than 30 enrolled patients would run into the ids from 131.
 */
function patientsFrom(firstId: number, rows: PatientRow[]): Person[] {
  // The third enrolled row becomes id 103 with mobile +16465550103 and zip 10012. `own` comes last
  // to override these.
  return rows.map(([name, born, gender, siteId, own], index) =>
    patient({
      ...named(firstId + index, name, [siteId]),
      mobile: mobileOf(firstId + index),
      dateOfBirth: born || undefined,
      gender: gender === 'F' ? 'Female' : 'Male',
      zip: String(10010 + index),
      ...own,
    }),
  );
}

/**
 * Ids 61 and 62 are also used by the demo forms and signature requests. `virtual` runs after the
 * rows are built, so it takes account and password away whatever a row says.
 */
function demoPatients(): Person[] {
  return [
    patient({
      id: 61,
      username: 'maria.santos@mail.test',
      firstName: 'Maria',
      lastName: 'Santos',
      siteIds: [7],
      mobile: '+12125550161',
      dateOfBirth: '03/07/1950',
      gender: 'Female',
      zip: '10004',
    }),
    patient({
      id: 62,
      username: 'george.whitlock@mail.test',
      firstName: 'George',
      lastName: 'Whitlock',
      siteIds: [9],
      dateOfBirth: '11/21/1943',
      gender: 'Male',
      zip: '10009',
    }),
    patient({
      id: 63,
      username: 'ines.moreau@mail.test',
      firstName: 'Ines',
      lastName: 'Moreau',
      siteIds: [7],
      account: 'pending',
      dateOfBirth: '06/30/1971',
      gender: 'Female',
    }),
    patient({
      id: 64,
      username: 'walter.hale@mail.test',
      firstName: 'Walter',
      lastName: 'Hale',
      siteIds: [12],
      account: 'discharged',
      dateOfBirth: '09/02/1938',
      gender: 'Male',
    }),
    ...patientsFrom(101, enrolledPatients),
    ...patientsFrom(131, virtualPatients).map(virtual),
  ];
}

function demoRelatives(): Person[] {
  // Takes any number of patient ids after the site: Wei Chen looks after 105 and 106, so messages
  // to him can say which child they concern.
  const relative = (id: number, name: string, siteId: number, ...patientIds: number[]) => ({
    ...named(id, name, [siteId]),
    mobile: mobileOf(id),
    patientIds,
  });
  // A tie is active unless stated otherwise. Glen Porter's only one is inactive, so he does not
  // act for patient 103 and counts as retired.
  return [
    caregiver({
      id: 71,
      username: 'joan.whitlock@mail.test',
      firstName: 'Joan',
      lastName: 'Whitlock',
      siteIds: [9],
      patientIds: [62],
    }),
    caregiver(relative(72, 'Wei Chen', 7, 105, 106)),

    alternateContact(relative(151, 'Elena Santos', 7, 61), { relation: 'Daughter' }),
    virtual(alternateContact(relative(152, 'Paulo Santos', 7, 61), { relation: 'Son' })),
    alternateContact(relative(153, 'Mark Whitaker', 7, 103), { relation: 'Husband' }),
    virtual(alternateContact(relative(154, 'Sophie Whitaker', 7, 103), { relation: 'Daughter' })),
    virtual(
      alternateContact(relative(155, 'Glen Porter', 7, 103), {
        relation: 'Neighbor',
        status: 'inactive',
      }),
    ),
    virtual(alternateContact(relative(156, 'Ben Whitney', 7, 131), { relation: 'Brother' })),
    alternateContact(relative(157, 'Karen Lang', 7, 133), { relation: 'Niece' }),
  ];
}

function demoPartners(): Person[] {
  // Colleagues of Nadia Rahman: they share her mail domain and partner id 301, whereas Leo Fischer
  // belongs to 302.
  const ofAgency = (id: number, name: string, siteIds: number[]) =>
    partner({ ...named(id, name, siteIds, 'aldermoor.test'), partnerId: 301 });
  return [
    partner({
      id: 81,
      username: 'nadia.rahman@aldermoor.test',
      firstName: 'Nadia',
      lastName: 'Rahman',
      siteIds: [7],
      partnerId: 301,
    }),
    partner({
      id: 82,
      username: 'leo.fischer@pinewater.test',
      firstName: 'Leo',
      lastName: 'Fischer',
      siteIds: [9],
      partnerId: 302,
    }),
    ofAgency(83, 'Tina Brooks', [7, 9]),
    ofAgency(84, 'Jonas Weber', [12]),
    virtual(ofAgency(85, 'Rita Gomez', [7])),
  ];
}
