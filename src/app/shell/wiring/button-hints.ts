import { DOCUMENT, Service, inject } from '@angular/core';

/** At a desk, a button that shows no words tells its name when the mouse rests on it. */
@Service()
export class ButtonHints {
  private readonly document = inject(DOCUMENT);

  private hinted?: HTMLElement;

  follow(): void {
    this.document.addEventListener('pointerover', ({ target, pointerType }) => {
      const button = pointerType === 'mouse' && (target as Element).closest('button');
      if (button === this.hinted) return;
      // It is the button's name, and screen readers would read that twice.
      this.hinted?.removeAttribute('title');
      this.hinted = undefined;
      const hint = button && !button.title && hintOf(button);
      if (!hint) return;
      button.title = hint;
      this.hinted = button;
    });
  }
}

function hintOf(button: HTMLElement): string | undefined {
  const shown = button.cloneNode(true) as HTMLElement;
  shown.querySelectorAll('.spoken').forEach((element) => element.remove());
  // A number, as on the menu button, says nothing of what the button does.
  if (/\p{L}/u.test(shown.textContent)) return undefined;
  const spoken = button.textContent.replace(/\s+/g, ' ').trim();
  return button.getAttribute('aria-label') ?? (spoken || button.querySelector('img')?.alt);
}
