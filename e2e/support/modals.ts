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
    for (const [name, isOpening] of [
      ['ionModalWillPresent', true],
      ['ionModalDidPresent', false],
    ] as const) {
      document.addEventListener(name, ({ target }) =>
        (target as Element).toggleAttribute('data-opening', isOpening),
      );
    }
  });
}
