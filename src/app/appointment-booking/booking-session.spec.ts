/*
 * Checks what BookingSession still holds after its person has been forgotten or replaced.
 */
import { BookingSession } from './booking-session';
import type { PatientInfo } from './booking.records';

/**
 * Shared by both tests, so each begins by filling it anew.
 */
const session = new BookingSession();
const patient = (firstName: string) => ({ firstName }) as PatientInfo;

beforeEach(() => {
  session.keepPatient(patient('Nora'));
  session.keepVerification({ session: 'token', userConsent: true, timeZone: '-300.1' });
});
afterEach(() => sessionStorage.clear());

describe('the records of a booking', () => {
  it('lose the person when they are told to, and keep consent and zone', () => {
    session.forgetPatient();
    // Sorted, because the order of keys in the storage isn't guaranteed.
    expect(Object.keys(sessionStorage).sort()).toEqual(['timeZoneInfo', 'userConsent']);
  });

  it('need a new code for new details', () => {
    // Only the details change here, yet the verification for Nora must not count for Owen.
    session.keepPatient(patient('Owen'));
    expect([session.isVerified, session.patientInfo]).toEqual([false, patient('Owen')]);
  });
});
