import { HttpContext, HttpContextToken } from '@angular/common/http';

/** Whether the user waits for the answer, where that doesn't follow from what the request does. */
export const IS_AWAITED = new HttpContextToken<boolean | undefined>(() => undefined);

/** For a query that the user waits for. */
export const awaited = new HttpContext().set(IS_AWAITED, true);
