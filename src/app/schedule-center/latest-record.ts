import { inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { isNotFound } from '../core/http/request-failure';
import { Attempts } from '../core/ui/attempts';
import { Failures } from '../core/ui/failures';
import type { VisitAnswer } from './visit.records';

/**
 * Reads what the visit server says of a record that is about to be changed: the record, or 'gone' if it
 * was deleted or isn't the user's any more. Nothing if the server can't be asked, which is told then
 * by the text that is given.
 */
export function injectLatestRecord(notChecked?: string) {
  const attempts = inject(Attempts);
  const failures = inject(Failures);
  return async <Record>(request: Observable<VisitAnswer<Record>>) => {
    const attempt = attempts.current();
    try {
      const { data } = await firstValueFrom(request);
      return !data || data.error ? 'gone' : data;
    } catch (error) {
      if (isNotFound(error)) return 'gone';
      // Of a lost connection the user has heard, and nobody is to hear of a session that has ended.
      if (notChecked && navigator.onLine) failures.show(notChecked, attempt);
      return undefined;
    }
  };
}
