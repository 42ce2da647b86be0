import type { BrowserContext } from '@playwright/test';

/**
 * On a busy machine a modal stands still for some frames before it slides in. A click at that moment
 * is pressed on one row and released on another, so it has to wait until the modal has come to rest.
 */
export async function holdClicksOnOpeningModals(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const sheet = new CSSStyleSheet();
    sheet.replaceSync('ion-modal[data-opening] * { pointer-events: none !important }');
    document.adoptedStyleSheets.push(sheet);
    const mark = ({ type, target }: Event) =>
      (target as Element).toggleAttribute('data-opening', type.endsWith('WillPresent'));
    for (const kind of ['Modal', 'Popover', 'Alert', 'ActionSheet']) {
      document.addEventListener(`ion${kind}WillPresent`, mark);
      document.addEventListener(`ion${kind}DidPresent`, mark);
    }
  });
}
