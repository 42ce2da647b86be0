import { Service, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Subject, concatMap, filter, take } from 'rxjs';
import { IdleTime } from '../helpers/idle-time';
import { SharedService } from './shared-service';

/**
 * Does ahead of time what is slow only once, so that no page has to open through it. Such a step
 * can't be interrupted, so none runs on the login page, where people type.
 */
@Service()
export class WarmUp {
  private readonly steps = new Subject<() => unknown>();

  constructor() {
    const idle = inject(IdleTime);
    const user$ = toObservable(inject(SharedService).userData);
    this.steps
      .pipe(
        concatMap((step) =>
          user$.pipe(
            filter(Boolean),
            take(1),
            concatMap(() => idle.next().then(step)),
          ),
        ),
      )
      .subscribe();
  }

  add(...steps: (() => unknown)[]): void {
    steps.forEach((step) => this.steps.next(step));
  }
}
