import { AppConstants } from '../../core/constants/app-constants';
import { isPresent } from '../../core/helpers/blank';
import { formatDate } from '../../core/helpers/dates';
import { escapeHtml } from '../../core/helpers/escape-html';
import { sanitiseMarkup } from '../../core/ui/sanitise-markup';
import { unicodeConvert } from '../../shared-ui/pipes/unicode-convert-pipe';

// The markup of a message while it is written, and what becomes of it when it is sent.

/** Whom a mention names, or which message a quote repeats. */
const target = 'attr.data-target';
const quoteClass = 'callout-content';

/** Follows a mention or a quote: the caret can't stand behind either without a character. */
export const wordJoiner = '\u2060';

export interface QuotedMessage {
  id: string;
  /** As it is stored, so without anybody's token. */
  message: string;
  displayName?: string | null;
  /** Seconds since the epoch. */
  sent: number;
}

/** A button, so that the name is deleted as a whole and can't be edited. */
export function mentionChip(member: { userId: number | string; displayName: string }): Element {
  const chip = document.createElement('input');
  chip.type = 'button';
  chip.value = member.displayName;
  chip.setAttribute(target, String(member.userId));
  chip.className = 'mention';
  return chip;
}

/** @param removeLabel names the quote's close icon for screen readers */
export function replyQuote(row: QuotedMessage, removeLabel: string): string {
  const own = removeElementsByClass(parse(unicodeConvert(row.message)), [quoteClass]).innerHTML;
  const time = formatDate(new Date(row.sent * 1000), 'MMM DD YYYY hh:mm A');
  return (
    `<div class="${quoteClass}" contenteditable="false" ${target}="${escapeHtml(row.id)}">` +
    `<div class="callout callout-default"><small>${escapeHtml(row.displayName)}</small>` +
    `<small class="callout-time">${time}</small>` +
    `<div class="callout-message">${sanitiseMarkup(own.replaceAll(wordJoiner, ''))}</div>` +
    `<span class="close" role="button" tabindex="0" aria-label="${escapeHtml(removeLabel)}">` +
    `<ion-icon name="close" tappable aria-hidden="true"></ion-icon></span></div></div>${wordJoiner}`
  );
}

export const isInQuote = (element: Element) => !!element.closest(`.${quoteClass}`);

/** Takes the quote out of the box when `tapped` is its close icon. */
export function removeQuoteAt(tapped: Element): boolean {
  const quote = tapped.closest('.close')?.closest(`.${quoteClass}`);
  if (!quote) return false;
  const next = quote.nextSibling;
  if (next instanceof Text && next.data.startsWith(wordJoiner)) next.deleteData(0, 1);
  quote.remove();
  return true;
}

/** At the end of the last line, which browsers wrap in an element and fill with a break. */
export function withEmoji(markup: string, emoji: string): string {
  const root = parse(markup);
  const last = root.lastChild as Element | null;
  const line = last?.nodeName === 'DIV' && !last.matches(`.${quoteClass}`) ? last : root;
  if (line.lastChild?.nodeName === 'BR') line.lastChild.remove();
  line.append(emoji);
  return root.innerHTML;
}

/** The composed markup as it is sent. */
export function formatMessage(markup: string): string {
  const root = removeElementsByClass(parse(markup), ['close']);
  for (const chip of root.querySelectorAll<HTMLInputElement>('input.mention')) {
    if (!chip.value) continue;
    const mention = root.ownerDocument.createElement('span');
    mention.className = 'mention';
    mention.setAttribute(target, chip.getAttribute(target) ?? '');
    mention.textContent = chip.value;
    chip.replaceWith(mention);
  }
  breakLines(root);
  cutBlankEnd(root);
  return root.innerHTML;
}

/** Somebody who is named only in a quote is not called again. */
export function getMentionedUsers(markup: string): number[] {
  return targetsOf(removeElementsByClass(parse(markup), [quoteClass]), 'mention');
}

export function getRepliedTo(markup: string): number[] {
  return [...new Set(targetsOf(parse(markup), quoteClass))];
}

/** Browsers leave line breaks and no-break spaces in a box that looks empty. */
export function isBlankMessage(markup: string): boolean {
  const root = parse(markup);
  return !root.querySelector('input, img') && !root.textContent?.replaceAll(wordJoiner, '').trim();
}

function removeElementsByClass(root: HTMLElement, classes: readonly string[]): HTMLElement {
  for (const name of classes) root.querySelectorAll(`.${name}`).forEach((one) => one.remove());
  return root;
}

/** In text only: a quoted attachment has newlines inside its tags too. */
function breakLines(root: HTMLElement): void {
  for (const node of [...root.childNodes]) {
    if (node.nodeType === Node.ELEMENT_NODE) {
      if (!(node as Element).matches(`.${quoteClass}`)) breakLines(node as HTMLElement);
    } else if (node.textContent?.includes('\n')) {
      const lines = escapeHtml(node.textContent).replace(/\r?\n/g, AppConstants.break);
      node.replaceWith(...parse(lines).childNodes);
    }
  }
}

/** The lines that Enter opened behind the last word. */
function cutBlankEnd(root: HTMLElement): void {
  const pictures = [...root.querySelectorAll('img, input')];
  const isBlank = (node: Node) =>
    !node.textContent?.trim() && !pictures.some((picture) => node.contains(picture));
  while (root.lastChild && isBlank(root.lastChild)) root.lastChild.remove();
  if (root.lastChild?.nodeName === 'DIV') cutBlankEnd(root.lastChild as HTMLElement);
}

function targetsOf(root: HTMLElement, className: string): number[] {
  return [...root.querySelectorAll(`.${className}`)]
    .map((one) => one.getAttribute(target))
    .filter(isPresent)
    .map(Number);
}

/** Within a template nothing loads and nothing runs. */
function parse(markup: string): HTMLElement {
  const root = document.createElement('template').content.ownerDocument.createElement('div');
  root.innerHTML = markup;
  return root;
}
