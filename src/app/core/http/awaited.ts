import { HttpContext, HttpContextToken, type HttpRequest } from '@angular/common/http';
import { changesSomething } from './changes-something';

/** Whether the user waits for the answer, where that doesn't follow from what the request does. */
export const IS_AWAITED = new HttpContextToken<boolean | undefined>(() => undefined);

/** For a query that the user waits for. */
export const awaited = new HttpContext().set(IS_AWAITED, true);

/**
 * For a list's next page, which comes while the user scrolls: the overlay would catch the tap on a row.
 */
export const comesOnScroll = new HttpContext().set(IS_AWAITED, false);

export const COMES_LATE = new HttpContextToken(() => false);
/**
 * For what only fills the page: it is shown whenever it comes, also to who has gone on without waiting.
 * Not for what is read before a save, which would be made with an old input.
 */
export const toShow = new HttpContext().set(IS_AWAITED, true).set(COMES_LATE, true);

/** Whatever changes something is waited for, and each request that asks for it. */
export function isAwaited(request: HttpRequest<unknown>): boolean {
  const mark = request.headers.get('loader');
  return request.context.get(IS_AWAITED) ?? (mark ? mark === '1' : changesSomething(request));
}
