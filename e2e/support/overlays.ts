import type { BrowserContext } from '@playwright/test';

/**
 * On a busy machine an overlay stands still for some frames before it slides in. A click at that
 * moment is pressed on one row and released on another, or closes an alert only once it has opened.
 * So it has to wait until the overlay has come to rest.
 */
export async function holdClicksOnOpeningOverlays(context: BrowserContext): Promise<void> {
  await context.addInitScript(markOpeningOverlays);
}

/** Runs in the page, where a second time does no harm. */
export function markOpeningOverlays(): void {
  if ('marksOverlays' in document) return;
  Object.assign(document, { marksOverlays: true });
  const sheet = new CSSStyleSheet();
  sheet.replaceSync('[data-opening] * { pointer-events: none !important }');
  document.adoptedStyleSheets.push(sheet);
  const mark = ({ type, target }: Event) =>
    (target as Element).toggleAttribute('data-opening', type.endsWith('WillPresent'));
  for (const kind of ['Modal', 'Popover', 'Alert', 'ActionSheet']) {
    document.addEventListener(`ion${kind}WillPresent`, mark);
    document.addEventListener(`ion${kind}DidPresent`, mark);
  }
}
