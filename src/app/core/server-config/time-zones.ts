import { Service, inject, signal } from '@angular/core';
import { Observable, finalize, map, of, share, tap } from 'rxjs';
import { ApiEndpoints } from '../constants/api-endpoints';
import { HttpService } from '../http/http-service';

export interface OfferedZone {
  /** Such as "America/New_York". */
  city: string;
  /** A finished text or a translation key. */
  name: string;
}

/** The zones in which visits can be planned and shown. */
@Service()
export class TimeZones {
  private readonly http = inject(HttpService);

  private readonly cache = signal<readonly OfferedZone[]>([]);
  private request?: Observable<readonly OfferedZone[]>;

  /** Empty until `getAllTimeZones` has had an answer. */
  readonly timeZones = this.cache.asReadonly();

  /** A finished text or a translation key; the id of a zone that isn't offered. */
  nameOf(zone: string): string {
    return this.cache().find(({ city }) => city === zone)?.name || zone;
  }

  /** Asks again only after a failure or an empty answer. */
  getAllTimeZones(): Observable<readonly OfferedZone[]> {
    if (this.cache().length > 0) return of(this.cache());
    return (this.request ??= this.http
      .doGet<OfferedZone[] | null>({ endpoint: ApiEndpoints.getTIimezones, loader: false })
      .pipe(
        map((zones) => (Array.isArray(zones) ? zones : [])),
        tap((zones) => this.cache.set(zones)),
        finalize(() => (this.request = undefined)),
        share(),
      ));
  }
}
