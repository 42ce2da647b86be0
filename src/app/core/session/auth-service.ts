import type { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { StartEndpoints } from '../constants/start-endpoints';
import { storageKeys } from '../constants/storage-keys';
import { PlatformInfo } from '../device/platform-info';
import { isPresent } from '../helpers/blank';
import { HttpService } from '../http/http-service';
import { SharedService } from '../state/shared-service';
import { UserData } from '../state/user-data';
import { getStorageItem } from '../storage/web-storage';
import { clientTime } from './client-time';

/** The user's record, or only `code`, `status` and `message` when the sign-in was refused. */
export type LoginResponse = Partial<UserData> & {
  code?: number | string;
  status?: number;
  message?: string;
};

/** Which way people of one mail domain sign in. */
export interface AuthLinkReply {
  talentlmsEnabled?: boolean | string;
  talentlmsIdpId?: string;
  oktaEnabled?: boolean | string;
  ssoId?: string;
  app_auth_link?: string;
}

/** By this name the servers know the app, whichever clinic runs it. */
const CLIENT = 'vorabel-clientapp001';

/** The requests of signing in, and whether somebody is. A server in trouble answers with nothing. */
@Service()
export class AuthService {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  /** The time is that of this page's start, also for a sign-in hours later. */
  readonly apiExtraData = {
    ...clientTime(),
    client: CLIENT,
    platform: inject(PlatformInfo).platformValue,
  };

  /** With `okta` the Okta access token stands in for the session token that is still missing. */
  doLogin(payload: object, okta = false, context?: HttpContext): Observable<LoginResponse | null> {
    return this.http.doPost<LoginResponse | null>({
      endpoint: StartEndpoints.loginApi,
      payload: { ...payload, ...this.apiExtraData },
      contentType: 'form',
      parseToString: true,
      hasAuthToken: false,
      hasOktaAuthToken: okta,
      context,
    });
  }

  /** Goes by the stored token, or by the record where a link opened the session. */
  isUserLoggedIn(): boolean {
    const user = this.shared.userData();
    return (
      isPresent(getStorageItem(storageKeys.authToken)) ||
      (!!user?.appLessSession && isPresent(user.authenticationToken))
    );
  }

  /** In the answer `status` 40 means that no mail was sent. */
  forgotPassword({ emailId }: { emailId: string }): Observable<{ status: number }> {
    return this.http.doPost<{ status: number }>({
      endpoint: StartEndpoints.forgotPasswordApi,
      payload: { input: { queryFilter: `uid eq ${quoted(emailId)}` } },
      hasAuthToken: false,
    });
  }

  doCheckAuth(payload: { domain: string; username: string }): Observable<AuthLinkReply | null> {
    return this.http.doPost<AuthLinkReply | null>({
      endpoint: StartEndpoints.getAppAuthURL,
      payload,
      hasAuthToken: false,
    });
  }
}

/** No address may end the text of the filter and add conditions of its own. */
function quoted(text: string): string {
  return `'${text.replace(/['"\\]/g, '\\$&')}'`;
}
