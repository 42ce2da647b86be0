import { HttpContext, HttpContextToken, type HttpRequest } from '@angular/common/http';
import { changesSomething } from './changes-something';

/** Whether the user waits for the answer, where that doesn't follow from what the request does. */
export const IS_AWAITED = new HttpContextToken<boolean | undefined>(() => undefined);

/** For a query that the user waits for. */
export const awaited = new HttpContext().set(IS_AWAITED, true);

/** Whatever changes something is waited for, and each request that asks for it. */
export function isAwaited(request: HttpRequest<unknown>): boolean {
  const mark = request.headers.get('loader');
  return request.context.get(IS_AWAITED) ?? (mark ? mark === '1' : changesSomething(request));
}
