/*
 * Tests when a message names the patient it concerns, and how much of the name it gives.
 */
import { addCaregiver, addPatient } from './builders';
import { forWhom } from './names';
import { World } from './world';

it('says for whom, where it could be for another', () => {
  const world = new World();
  // The index keeps last names distinct, so the two Adas are "Hill 1" and "Hill 2".
  const [max, ada, otherAda, stranger] = ['Max', 'Ada', 'Ada', 'Tom'].map((firstName, index) =>
    addPatient(world, { firstName, lastName: `Hill ${index}` }),
  );
  const of = (...patients: (typeof max)[]) => addCaregiver(world, patients);
  expect(forWhom(world, of(max, ada), max.id)).toBe(' for Max');
  expect(forWhom(world, of(max, ada, otherAda), ada.id, 'about')).toBe(' about Ada Hill 1');
  expect(forWhom(world, of(max), max.id)).toBe('');
  // Neither a patient outside the caregiver's list nor a reader without patients yields a name.
  expect(forWhom(world, of(max, ada), stranger.id)).toBe('');
  expect(forWhom(world, max, max.id)).toBe('');
});
