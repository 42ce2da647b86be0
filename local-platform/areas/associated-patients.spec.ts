/*
 * Searches a new world by a last name that all four added people share, so that only role and site
 * can tell them apart.
 */
import { addCaregiver, addPatient, addVirtualPatient } from '../world/builders';
import { demoAccounts } from '../world/people';
import { World } from '../world/world';
import { findPatients } from './associated-patients';

it('lists patients of one’s own sites, without their caregivers, and none to a patient', () => {
  const world = new World();
  const lastName = 'Quist';
  const enrolled = addPatient(world, { firstName: 'Ada', lastName });
  const virtual = addVirtualPatient(world, { firstName: 'Bo', lastName });
  addCaregiver(world, [enrolled], { lastName });
  addPatient(world, { lastName, siteIds: [12] });
  const foundBy = (id: number) =>
    findPatients(world, world.person(id), { searchKeyword: lastName });

  // The caregiver and the patient of site 12 must be missing, and the order counts too.
  expect(foundBy(demoAccounts.nurse)).toEqual([enrolled, virtual]);
  expect(foundBy(demoAccounts.patient)).toEqual([]);
});
