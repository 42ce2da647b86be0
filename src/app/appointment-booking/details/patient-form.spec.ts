/*
 * Changes one field at a time in details that are otherwise valid, and asks a form built on the
 * schema whether they still are. Several rows sit right at the edge of a rule, such as six digits
 * against seven.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import { noDetails, patientSchema } from './patient-form';

it.each([
  [{}, true],
  [{ firstName: '123' }, false],
  [{ lastName: '李' }, true],
  [{ email: 'nora@mail' }, false],
  [{ email: 'no ra@mail.test' }, false],
  [{ dateOfBirth: '03/07/1950' }, true],
  [{ dateOfBirth: '02/31/1950' }, false],
  [{ dateOfBirth: '03/07' }, false],
  [{ dateOfBirth: '03/07/2950' }, false],
  [{ phoneNumber: '123456' }, false],
  [{ phoneNumber: '1234567' }, true],
  [{ phoneNumber: '+1234567' }, false],
  [{ phoneNumber: '1234567890123' }, false],
])('the details with %j are valid: %s', (change, isValid) => {
  // The birth date and the phone number stay empty here, so the row without a change shows that
  // both are optional.
  const named = { ...noDetails, firstName: 'Nora', lastName: 'Quinn', email: 'nora@mail.test' };
  // A signal form can only be created where Angular can inject.
  const details = TestBed.runInInjectionContext(() =>
    form(signal({ ...named, ...change }), patientSchema),
  );
  expect(details().valid()).toBe(isValid);
});
