/*
 * Defines the steps of a booking, each loaded on demand, and the guards in front of them. Details
 * and verification are looked up in BookingSession, whereas the slot and the booked visit come
 * with the navigation's state. A step opened by typing its address therefore lacks the latter and
 * leads back.
 */
import { inject } from '@angular/core';
import { CanActivateFn, Router, Routes } from '@angular/router';
import { bookingPaths } from './booking-paths';
import { BookingSession } from './booking-session';

/** Lets in whoever has what the step needs, and leads the others back to where they get it. */
function needs(
  isThere: (session: BookingSession, state: Record<string, unknown>) => unknown,
  otherwise: string = bookingPaths.start,
): CanActivateFn {
  return () => {
    const router = inject(Router);
    // A navigation without state gives an empty object, so a guard finds undefined instead of
    // failing.
    const state = router.currentNavigation()?.extras.state ?? {};
    // A UrlTree makes the router redirect, where false would only cancel.
    return !!isThere(inject(BookingSession), state) || router.parseUrl(otherwise);
  };
}

const hasDetails = needs((session) => session.patientInfo);
const isVerified = needs((session) => session.isVerified);
/**
 * Leads back to the slots, as the verification may still hold.
 */
const hasSlot = needs((_session, state) => state['slot'], bookingPaths.slots);
const hasBooked = needs((_session, state) => state['visitDate']);

const startPage = {
  loadComponent: () =>
    import('./details/appointment-booking-page').then((m) => m.AppointmentBookingPage),
};

/**
 * The router takes the first match, so '**' has to stay last.
 */
const steps: Routes = [
  { path: '', ...startPage },
  {
    path: 'patient',
    // The code step inside it needs them.
    canActivate: [hasDetails],
    loadComponent: () =>
      import('./details/create-patient-component').then((m) => m.CreatePatientComponent),
  },
  {
    path: 'visit',
    canActivate: [isVerified],
    loadComponent: () => import('./slots/slot-page').then((m) => m.SlotPage),
  },
  {
    path: 'verify-otp',
    canActivate: [hasDetails],
    loadComponent: () => import('./code/verify-otp-component').then((m) => m.VerifyOtpComponent),
  },
  {
    path: 'visit-summary',
    canActivate: [isVerified, hasSlot],
    loadComponent: () => import('./summary/visit-summary-page').then((m) => m.VisitSummaryPage),
  },
  {
    path: 'visit-success',
    canActivate: [hasBooked],
    loadComponent: () => import('./summary/visit-success-page').then((m) => m.VisitSuccessPage),
  },
  { path: '**', ...startPage },
];

export const routes = steps.map((step) => ({ title: 'TITLES.BOOK_APPOINTMENT', ...step }));
