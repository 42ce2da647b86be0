import type { HttpRequest } from '@angular/common/http';
import { isActivityUrl } from './url-kinds';

/** Many posts only ask for something. The servers name a call after what it does. */
const askingCall =
  /[/_-](get|check|search|list|exists|codes|otp|identity-validation|sites|translate|generate|download|authenticat\w+)\b/;

/** Whether users may find something changed afterwards, even if no answer has come. */
export function changesSomething({ method, url, body }: HttpRequest<unknown>): boolean {
  const { query } = (body ?? {}) as { query?: unknown };
  if (typeof query === 'string') return query.includes('mutation');
  return method !== 'GET' && !askingCall.test(url) && !isActivityUrl(url);
}
