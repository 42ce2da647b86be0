import { Service, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { fillPath } from '../../core/helpers/path-segment';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { isUnanswered } from '../../core/http/request-failure';
import { SessionService } from '../../core/session/session-service';
import { untold } from '../../core/interceptors/app-http-interceptor';
import type { UserData } from '../../core/state/user-data';
import { tokenFlows } from './flows';
import type {
  ApplessConfiguration,
  IdentityValidationRequest,
  VerificationReply,
} from './link.records';
import type { NotificationLink, TokenLink } from './read-link';
import { normaliseFailure, normaliseReply, type WireReply } from './verification-reply';

export interface CodeReply {
  status?: boolean;
  message?: string;
  sessionId?: string;
  /** Seconds. */
  otpExpiryTime?: number;
  /** Nobody has refused: the call failed, and may be repeated. */
  isLost?: boolean;
}

/** With what the token's check did not tell to somebody who had shown nothing but a link. */
interface IdentityReply extends Pick<VerificationReply, 'formDetails' | 'completedFileName'> {
  status?: boolean;
  message?: string;
  userData?: UserData;
}

/** The calls by which a link and its holder are checked. Its page itself says what went wrong. */
@Service()
export class LinkClient {
  private readonly http = inject(HttpService);
  private readonly session = inject(SessionService);

  fetchSettings({ id: notificationId }: NotificationLink): Promise<ApplessConfiguration | null> {
    const endpoint = fillPath(ApiEndpoints.configurations, { notificationId });
    return firstValueFrom(
      this.http.doGet<ApplessConfiguration | null>({ endpoint, context: untold }),
    );
  }

  /** Never rejects: a text stands for a failure on the way. */
  async checkToken(link: TokenLink): Promise<VerificationReply | string> {
    try {
      return normaliseReply(link.flow, await firstValueFrom(this.tokenRequest(link)));
    } catch (failure) {
      logError(failure);
      return normaliseFailure(link.flow, failure);
    }
  }

  /**
   * Never rejects.
   * @param lastSessionId of the code that this one replaces; empty if the server may not know it
   */
  async sendCode(link: TokenLink | NotificationLink, lastSessionId?: string): Promise<CodeReply> {
    const isToken = link.kind === 'token';
    const request = this.http.doPost<CodeReply | null>({
      endpoint: lastSessionId
        ? ApiEndpoints.identityValidationReSendOtp
        : ApiEndpoints.identityValidationSendOtp,
      headers: { notificationId: isToken ? '' : link.id, token: isToken ? link.token : '' },
      context: untold,
      payload: { username: this.session.userData()?.userName, sessionId: lastSessionId ?? '' },
    });
    try {
      return (await firstValueFrom(request)) ?? {};
    } catch (failure) {
      return { status: false, message: failureText(failure), isLost: true };
    }
  }

  /** Carries the session that waits for it: others may have opened the same link. */
  validateIdentity({ token }: TokenLink, payload: IdentityValidationRequest) {
    return this.http.doPost<IdentityReply | null>({
      endpoint: ApiEndpoints.identityValidation,
      headers: { token },
      payload,
    });
  }

  private tokenRequest({ flow, token, notificationMode }: TokenLink): Observable<WireReply | null> {
    const { endpoint, base } = tokenFlows[flow];
    return flow === 'message'
      ? this.http.doPost<WireReply | null>({
          endpoint,
          version: AppConstants.apiVersions.apiV5,
          hasAuthToken: false,
          context: untold,
          payload: { ...this.session.setExtraParams(), token, notificationMode },
        })
      : this.http.doGet<WireReply | null>({
          endpoint,
          useBaseAs: base,
          hasAuthToken: false,
          context: untold,
          extraParams: { token },
        });
  }
}

/** The core service hands over its own words; without any, it was not reached. */
export function failureText(failure: unknown): string {
  const hasWords = typeof failure === 'string' && failure && !isUnanswered(failure);
  return hasWords ? failure : 'ERROR_MESSAGES.TECHNICAL_DIFFICULTY_TRY_AGAIN';
}
