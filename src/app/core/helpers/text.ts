import { AppConstants } from '../constants/app-constants';

export function containsHtmlTag(text: string | null | undefined): boolean {
  // `search` starts at the beginning each time, whatever flags the pattern carries.
  return !!text && text.search(AppConstants.validationPattern.isHTMLTag) >= 0;
}

/** @public */
export function stripSingleQuotes<T>(value: T): T | string {
  return typeof value === 'string' ? value.replaceAll("'", '') : value;
}

export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1);
}
