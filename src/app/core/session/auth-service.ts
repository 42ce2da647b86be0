import { Service } from '@angular/core';
import { Observable, of } from 'rxjs';

/** The requests of signing in, and whether somebody is. */
@Service()
export class AuthService {
  doLogin(_payload: object, _okta = false): Observable<unknown> {
    return of();
  }

  isUserLoggedIn(): boolean {
    return false;
  }

  forgotPassword(_account: { emailId: string }): Observable<{ status: number }> {
    return of();
  }

  doCheckAuth(_payload: { domain: string; username: string }): Observable<unknown> {
    return of();
  }
}
