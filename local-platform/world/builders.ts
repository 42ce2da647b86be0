// Records for tests and seeds: name what matters, and the rest is filled in.
import { AppConstants } from '../../src/app/core/constants/app-constants';
import type { Banner } from './banners';
import type { Site } from './clinic';
import { dayText, nowInSeconds } from './clock';
import {
  alternateContact,
  caregiver,
  hasAccount,
  partner,
  patient,
  staff,
  virtual,
  type Person,
} from './people';
import type { Tag } from './tags';
import type { World } from './world';

/** Adds the record to its list and returns it. */
export function added<T>(list: T[], record: T): T {
  list.push(record);
  // The same object, not a copy: what a test changes on it afterwards changes in the world too.
  return record;
}

function someone(world: World, lastName: string) {
  const id = world.nextId();
  // The world needs at least one site, even if the caller passes siteIds, because this runs before
  // the fields are merged.
  const siteIds = [world.sites[0].id];
  return {
    id,
    username: `user${id}@mail.test`,
    firstName: `Test${id}`,
    lastName,
    siteIds,
    createdAt: nowInSeconds(),
  };
}

export function addStaff(world: World, fields: Partial<Person> = {}): Person {
  // The given fields are spread last and win over the defaults. Arrays are replaced whole, not
  // merged.
  return added(world.people, staff({ ...someone(world, 'Nurse'), ...fields }));
}

/** @public */
export function addPartner(world: World, fields: Partial<Person> = {}): Person {
  // Read before the fields are merged, so the world needs a partner even when the caller names a
  // partnerId.
  const partnerId = world.partners[0].id;
  return added(world.people, partner({ ...someone(world, 'Partner'), partnerId, ...fields }));
}

export function addPatient(world: World, fields: Partial<Person> = {}): Person {
  return added(world.people, patient({ ...someone(world, 'Patient'), ...fields }));
}

export function addVirtualPatient(world: World, fields: Partial<Person> = {}): Person {
  // The fields go in before virtual is applied, so it works on the finished patient.
  return added(world.people, virtual(patient({ ...someone(world, 'Patient'), ...fields })));
}

function relativeOf(world: World, patients: Person[], lastName: string) {
  // The patients' sites replace the default one, each listed once: patients at [7, 9] and [9, 12]
  // give [7, 9, 12]. Without patients both lists are empty.
  return {
    ...someone(world, lastName),
    patientIds: patients.map(({ id }) => id),
    siteIds: [...new Set(patients.flatMap(({ siteIds }) => siteIds))],
  };
}

export function addCaregiver(world: World, of: Person[], fields: Partial<Person> = {}): Person {
  // Passing patientIds in the fields replaces the list, but the sites still follow the patients in
  // the second argument.
  return added(world.people, caregiver({ ...relativeOf(world, of, 'Caregiver'), ...fields }));
}

/** A virtual one takes `account: 'none'`. */
export function addContact(world: World, of: Person[], fields: Partial<Person> = {}): Person {
  const contact = alternateContact({ ...relativeOf(world, of, 'Contact'), ...fields });
  // Decided on the merged record, since the account may come from the fields.
  return added(world.people, hasAccount(contact) ? contact : virtual(contact));
}

/** @public */
export function addSite(world: World, fields: Partial<Site> = {}): Site {
  const id = world.nextId();
  return added(world.sites, {
    id,
    name: `Site ${id}`,
    registrationId: `LHI-${id}`,
    timeZone: world.tenant.timeZone,
    config: {},
    ...fields,
  });
}

/** @public */
export function addBanner(world: World, fields: Partial<Banner> = {}): Banner {
  // The sites are listed as they are now; one added later is not among the banner's.
  return added(world.banners, {
    id: world.nextId(),
    subject: 'News',
    text: '<p>Something has changed.</p>',
    kind: 'info',
    startsOn: dayText(nowInSeconds()),
    tenantIds: [world.tenant.id],
    siteIds: world.sites.map(({ id }) => id),
    ...fields,
  });
}

/** @public */
export function addTag(world: World, fields: Partial<Tag> = {}): Tag {
  const id = world.nextId();
  const userType = AppConstants.tagUserTypes.staffPatientFacing;
  return added(world.tags, { id, name: `Tag ${id}`, userType, bgColor: '#e6f0f2', ...fields });
}
