import { Signal, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  EMPTY,
  Observable,
  catchError,
  distinctUntilChanged,
  map,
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

/** That patient's record: none until it has come, and never that of the patient before. */
export function loadPatientDetailsData(): Signal<PatientActivityDetails | undefined> {
  const hub = inject(HubClient);
  return toSignal(
    routePatientId().pipe(
      switchMap((id) =>
        hub.getPatient(id).pipe(
          catchError(() => EMPTY),
          startWith(undefined),
        ),
      ),
    ),
  );
}
