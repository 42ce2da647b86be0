import { BookingSession } from './booking-session';
import type { PatientInfo } from './booking.records';

const session = new BookingSession();
const patient = (firstName: string) => ({ firstName }) as PatientInfo;

beforeEach(() => {
  vi.useFakeTimers();
  session.keepPatient(patient('Nora'));
  session.keepVerification({ session: 'token', userConsent: true, timeZone: '-300.1' });
});
afterEach(() => {
  vi.useRealTimers();
  sessionStorage.clear();
});

describe('the records of a booking', () => {
  it('lose the person ten seconds after the confirmation, and keep consent and zone', () => {
    session.forgetSoon();
    vi.advanceTimersByTime(9999);
    expect(session.isVerified).toBe(true);
    vi.advanceTimersByTime(1);
    expect(Object.keys(sessionStorage).sort()).toEqual(['timeZoneInfo', 'userConsent']);
  });

  it('need a new code for new details, which the last confirmation then leaves alone', () => {
    session.forgetSoon();
    session.keepPatient(patient('Owen'));
    expect(session.isVerified).toBe(false);
    vi.runAllTimers();
    expect(session.patientInfo).toEqual(patient('Owen'));
  });
});
