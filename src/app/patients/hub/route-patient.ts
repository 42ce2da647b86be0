import { Signal, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  Observable,
  Subject,
  catchError,
  distinctUntilChanged,
  map,
  of,
  startWith,
  switchMap,
} from 'rxjs';
import { PatientActivityDetails } from '../shared/patient-record';
import { HubClient } from './hub-client';

/** The user id of the patient whom the page's URL names. */
export function routePatientId(): Observable<number> {
  const route = inject(ActivatedRoute);
  return route.paramMap.pipe(
    // The kit's outlet passes parameters on only once the page exists.
    startWith(route.snapshot.paramMap),
    map((params) => Number(params.get('id'))),
    distinctUntilChanged(),
  );
}

export interface RoutePatient {
  /** None until it has come, and never that of the patient before. */
  readonly record: Signal<PatientActivityDetails | undefined>;
  readonly hasFailed: Signal<boolean>;
  load(): void;
}

/** The record of the patient whom the page's URL names. */
export function loadPatientDetailsData(): RoutePatient {
  const hub = inject(HubClient);
  const tries = new Subject<void>();
  const loading = { record: undefined, hasFailed: false };
  const answer = toSignal(
    routePatientId().pipe(
      switchMap((id) =>
        tries.pipe(
          startWith(undefined),
          switchMap(() =>
            hub.getPatient(id).pipe(
              map((record) => ({ record, hasFailed: !record })),
              catchError(() => of({ record: undefined, hasFailed: true })),
              startWith(loading),
            ),
          ),
        ),
      ),
    ),
    { initialValue: loading },
  );
  return {
    record: computed(() => answer().record),
    hasFailed: computed(() => answer().hasFailed),
    load: () => tries.next(),
  };
}
