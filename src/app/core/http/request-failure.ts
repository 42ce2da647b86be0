import { HttpErrorResponse } from '@angular/common/http';
import { CoreActivities } from '../constants/core-activities';
import { setActivityDescription } from '../helpers/fill-template';
import { isBlank, isPresent } from '../helpers/blank';
import { readRefusal } from './refused-file';
import {
  isActivityUrl,
  isApplessVisitTokenPath,
  isCoreServiceUrl,
  isGraphqlUrl,
  isSessionUrl,
} from './url-kinds';

export interface FailedRequest {
  url: string;
  body: unknown;
  /** The caller shows and reports its failures itself. */
  skipErrorHandling: boolean;
}

/** What becomes of a failed request: what its caller gets, and what else happens. */
export interface FailureOutcome {
  error: unknown;
  /** Shown to the user: a server's own text or a translation key. */
  toast?: string;
  report?: { type: string; name: string; des: string };
  /** The server no longer knows the session. */
  sessionGone?: boolean;
}

interface MainApiError {
  data?: { errors?: { message?: string }[] };
}

interface CoreServiceError {
  status?: number;
  message?: string;
  customerMessages?: string[];
}

export function classifyFailure(
  request: FailedRequest,
  failure: HttpErrorResponse,
): FailureOutcome {
  const { url } = request;
  if (isCoreServiceUrl(url)) return coreServiceOutcome(failure);
  // Its callers go by the status, which stands in the body or in the answer's head.
  if (request.skipErrorHandling && isSessionUrl(url)) return { error: { status: failure.status } };
  if (request.skipErrorHandling) return { error: failure.error };
  if (isApplessVisitTokenPath(url)) {
    // A server in trouble says nothing about the link.
    return { error: failure.status >= 500 ? technicalText(failure) : failure.error };
  }
  // A report about a failed report would fail as well.
  if (isActivityUrl(url)) return { error: failure.message, sessionGone: failure.status === 401 };
  return mainOutcome(request, failure);
}

function coreServiceOutcome(failure: HttpErrorResponse): FailureOutcome {
  if (hasNoAnswer(failure)) return { error: technicalText(failure) };
  const body = serverBody<CoreServiceError>(failure);
  const text = body?.customerMessages?.[0];
  // "Not found" is an answer that the asking page words itself.
  if (text && Number(body.status) !== 404) return { error: text, toast: text };
  return { error: body?.message };
}

function mainOutcome(request: FailedRequest, failure: HttpErrorResponse): FailureOutcome {
  if (failure.error instanceof ErrorEvent) {
    const message = failure.error.message;
    const report = describe(CoreActivities.wuiException, { url: '', data: '', message, status: 0 });
    return { error: `Error: ${message}`, report };
  }
  const { status } = failure;
  const message = failure.message;
  const report = describe(
    isGraphqlUrl(request.url) ? CoreActivities.gqlException : CoreActivities.apiException,
    { url: request.url, data: bodyText(request.body), message, status },
  );
  const body = serverBody<MainApiError>(failure);
  if (status === 422 && isPresent(body?.data) && isPresent(body.data.errors)) {
    // The caller shows these beside the fields that they are about.
    return { error: body, report };
  }
  return {
    error: technicalText(failure),
    toast:
      body?.data?.errors?.[0]?.message ||
      readRefusal(failure.error)?.message ||
      'ERROR_MESSAGES.SOMETHING_WENT_WRONG',
    report,
  };
}

/** Whether what a request threw says that the record is gone, or hidden from the user. */
export function isNotFound(error: unknown): boolean {
  return typeof error === 'string' && error.startsWith('Error Code: 404,');
}

/** Whether it says that the server has judged the request, and won't have it. */
export function isRefusal(error: unknown): boolean {
  return typeof error === 'string' && /^Error Code: 4\d\d,/.test(error);
}

/** No server has answered. It may have done its work. */
export function hasNoAnswer({ status }: HttpErrorResponse): boolean {
  return [0, 502, 504].includes(status);
}

/** The same of what a request threw. */
export function isUnanswered(error: unknown): boolean {
  return typeof error === 'string' && /^Error Code: (0|502|504),/.test(error);
}

/** Whether it says that something else has answered, such as the sign-in page of a guest Wi-Fi. */
export function isUnreadable(error: unknown): boolean {
  return typeof error === 'string' && error.startsWith('Error Code: 200,');
}

function technicalText({ status, message }: HttpErrorResponse): string {
  return `Error Code: ${status},  Message: ${message}`;
}

function describe(name: string, values: Record<string, unknown>): FailureOutcome['report'] {
  const des = setActivityDescription(values, CoreActivities.exceptionDescription);
  return { type: CoreActivities.exceptionHandler, name, des };
}

function bodyText(body: unknown): string {
  if (isBlank(body)) return '';
  return typeof body === 'string' ? body : JSON.stringify(body);
}

/** Without an answer the browser's own error stands where the server's would. */
function serverBody<T>({ error }: HttpErrorResponse): T | null {
  if (error instanceof Error || error instanceof Event) return null;
  return (readRefusal(error) ?? error) as T | null;
}
