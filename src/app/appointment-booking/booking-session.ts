import { Service, signal } from '@angular/core';
import { parseJson } from '../core/helpers/json';
import { type TimeZoneRow, getTimeZoneByOffset } from '../core/helpers/time-zone-table';
import type { PatientInfo, VerificationReply } from './booking.records';

function read<T>(name: string): T | undefined {
  return parseJson<T>(sessionStorage.getItem(name) ?? '') || undefined;
}

function wasReloaded(): boolean {
  const [visit] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
  return visit?.type !== 'navigate';
}

/** What the steps of a booking leave for each other. It belongs to one tab, and ends with it. */
@Service()
export class BookingSession {
  /** Phones reload a page that waited while its visitor read the code in the mail. */
  private isGoingOn = wasReloaded();

  /** What was ticked in the summary, for whoever goes back for another time. */
  readonly patientReminder = signal(false);
  readonly patientConsent = signal(false);

  /** For the form, unless they may be those of an earlier visitor. */
  get begunDetails(): PatientInfo | undefined {
    return this.isGoingOn ? this.patientInfo : undefined;
  }

  get patientInfo(): PatientInfo | undefined {
    return read('patientInfo');
  }

  get sessionToken(): string {
    return sessionStorage.getItem('sessionToken') ?? '';
  }

  get userConsent(): boolean {
    return !!read('userConsent');
  }

  /** Nothing when the server named a zone that the app does not know. */
  get timeZoneInfo(): TimeZoneRow | undefined {
    const zone = read<TimeZoneRow>('timeZoneInfo');
    return zone?.city ? zone : undefined;
  }

  get isVerified(): boolean {
    return !!this.patientInfo && !!this.sessionToken;
  }

  /** An earlier token would book for the earlier person. */
  keepPatient(patientInfo: PatientInfo): void {
    sessionStorage.setItem('patientInfo', JSON.stringify(patientInfo));
    this.isGoingOn = true;
    this.forgetToken();
  }

  keepVerification({ session, userConsent, timeZone }: VerificationReply): void {
    sessionStorage.setItem('sessionToken', session);
    sessionStorage.setItem('userConsent', String(userConsent));
    sessionStorage.setItem('timeZoneInfo', getTimeZoneByOffset(timeZone));
    this.patientReminder.set(false);
    this.patientConsent.set(false);
  }

  forgetPatient(): void {
    sessionStorage.removeItem('patientInfo');
    this.forgetToken();
  }

  /** The visitor has to be sent another code. */
  forgetToken(): void {
    sessionStorage.removeItem('sessionToken');
  }
}
