import {
  HttpContext,
  HttpContextToken,
  HttpErrorResponse,
  HttpEvent,
  HttpInterceptorFn,
  HttpRequest,
  HttpResponse,
} from '@angular/common/http';
import { Injector, inject } from '@angular/core';
import { Observable, catchError, filter, throwError } from 'rxjs';
import { ActivityService } from '../activity/activity-service';
import { StartConstants } from '../constants/start-constants';
import { isBlank } from '../helpers/blank';
import { LogoutService } from '../session/logout-service';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { type Attempt, Attempts } from '../ui/attempts';
import { CommonService } from '../ui/common-service';
import { isAwaited } from '../http/awaited';
import { changesSomething } from '../http/changes-something';
import { readRefusal } from '../http/refused-file';
import { classifyFailure, isUnanswered } from '../http/request-failure';
import { textForUsers } from '../http/text-for-users';
import { isOwnAsset } from '../http/url-kinds';

/** The caller tells the user of a failure, by `Failures`, or knows that it is nothing to them. */
export const CALLER_SHOWS_FAILURE = new HttpContextToken(() => false);
export const untold = new HttpContext().set(CALLER_SHOWS_FAILURE, true);

/** Runs when a server no longer knows the token that the request itself brought along. */
export const ON_UNKNOWN_TOKEN = new HttpContextToken(() => () => {});

const TOLD_IF_UNANSWERED = new HttpContextToken<string | undefined>(() => undefined);

/**
 * What the user reads if no answer comes, where a general text would not do: the request may have been
 * carried out.
 */
export const toldIfUnanswered = (text: string) => new HttpContext().set(TOLD_IF_UNANSWERED, text);

/**
 * What holds for every request: the token of a session that a link opened, and what a failure shows,
 * reports and ends.
 */
export const appHttpInterceptor: HttpInterceptorFn = (request, next) => {
  // The services below send requests themselves, some while they are being created: each is asked
  // for when it is needed.
  const injector = inject(Injector);
  const shared = injector.get(SharedService);

  if (!navigator.onLine && !isOwnAsset(request.url)) return refuseOffline(injector);

  const attempt = injector.get(Attempts).current();
  return next(prepare(request, shared)).pipe(
    filter((event) => {
      if (!(event instanceof HttpResponse)) return true;
      if (!isSessionEndedReply(event) || !hasSession(injector)) return true;
      const { endedSessions } = shared;
      injector.get(LogoutService).endGoneSession();
      // Its caller might store what the next user would find.
      return shared.endedSessions === endedSessions;
    }),
    catchError((failure: unknown) => fail(injector, request, attempt, failure)),
  );
};

/** Takes the instructions out of the request and follows the one about the token. */
function prepare(request: HttpRequest<unknown>, shared: SharedService): HttpRequest<unknown> {
  const tokenHeader = request.headers.get('Token-type');
  let headers = request.headers.delete('skipErrorHandling').delete('Token-type');
  const user = shared.userData();
  const canHoldToken = tokenHeader === 'Authentication-Token' || tokenHeader === 'Authorization';
  if (canHoldToken && !headers.get(tokenHeader) && user?.appLessSession) {
    if (user.authenticationToken) headers = headers.set(tokenHeader, user.authenticationToken);
  }
  return request.clone({ headers });
}

function isSessionEndedReply({ body }: HttpResponse<unknown>): boolean {
  const answer = readRefusal(body) ?? (body as { status?: unknown } | null);
  return Number(answer?.status) === 401;
}

function hasSession(injector: Injector): boolean {
  return (
    injector.get(TenantSettings).isUserLoggedIn() || injector.get(SharedService).offlineLogin()
  );
}

function fail(
  injector: Injector,
  request: HttpRequest<unknown>,
  attempt: Attempt,
  failure: unknown,
): Observable<HttpEvent<unknown>> {
  if (!(failure instanceof HttpErrorResponse)) return throwError(() => failure);
  if (!navigator.onLine && isOwnAsset(request.url)) return refuseOffline(injector);
  if (failure.status === 401) request.context.get(ON_UNKNOWN_TOKEN)();
  const { error, report, sessionGone, ...outcome } = classifyFailure(
    {
      url: request.urlWithParams,
      body: request.body,
      skipErrorHandling: request.headers.get('skipErrorHandling') === '1',
    },
    failure,
  );
  const toast = (isUnanswered(error) ? textWithoutAnswer(request) : undefined) ?? outcome.toast;
  if (report) injector.get(ActivityService).trackActivity(report);
  const isToChange = changesSomething(request);
  // What was only to be shown on a page needs no word once the page has been left.
  const isMissed = !attempt.page.isLeft() || isToChange;
  // Nobody waits for it, and a second try would be refused like the first.
  const isInVain = failure.status === 401 && !isAwaited(request);
  // The login page tells of the end of a session.
  const endsSession = sessionGone && hasSession(injector);
  const isLeftToCaller = !toast || request.context.get(CALLER_SHOWS_FAILURE);
  if (!isLeftToCaller && isMissed && !isInVain && !endsSession) {
    const id = isToChange ? undefined : StartConstants.notLoaded;
    injector.get(CommonService).showMessage(toast, { id, isFailure: true, attempt });
  }
  if (typeof error === 'string') {
    const { untoldFailures } = injector.get(SharedService);
    if (isLeftToCaller) untoldFailures.set(error, toast ?? textForUsers(error));
    else untoldFailures.delete(error);
  }
  if (endsSession) injector.get(LogoutService).endGoneSession();
  return throwError(() => error);
}

function textWithoutAnswer(request: HttpRequest<unknown>): string | undefined {
  const general = changesSomething(request) ? 'ERROR_MESSAGES.MAY_HAVE_WORKED' : undefined;
  return request.context.get(TOLD_IF_UNANSWERED) ?? general;
}

function refuseOffline(injector: Injector): Observable<never> {
  const common = injector.get(CommonService);
  const translated = common.getTranslateData('CUSTOM_ERROR.OFFLINE');
  const isMissing = isBlank(translated) || translated.includes('CUSTOM_ERROR');
  const message = isMissing ? 'Internet connection lost!' : translated;
  const id = StartConstants.offline;
  // Another message stands for another failure, and may have been there for long.
  if (!common.isMessageOpen(id) && !injector.get(SharedService).offlineLogin()) {
    common.showMessage(message, { id });
  }
  return throwError(() => message);
}
