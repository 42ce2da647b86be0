/*
 * Tests a text against the app's e-mail pattern; null and undefined are tested as an empty text.
 */
import { AppConstants } from '../constants/app-constants';

export function validateEmail(text: string | null | undefined): boolean {
  return AppConstants.validationPattern.emailPattern.test(text ?? '');
}
