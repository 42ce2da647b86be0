import { escapeHtml } from '../core/helpers/escape-html';
import { plainText } from '../core/helpers/plain-text';

/** For a message. The servers may keep a form's name with entities, such as "Care &amp; rest". */
export function formNameMarkup(name: string | null | undefined): string {
  return escapeHtml(plainText(name ?? ''));
}
