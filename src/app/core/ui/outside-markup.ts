import { Component, computed, inject, input } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { sanitiseMarkup } from './sanitise-markup';

/**
 * Shows markup of servers and other users: cleaned, and in a box that it can't paint outside of.
 * The box is the class "outside-markup" of the theme, which markup that is clean already can use
 * by itself.
 */
@Component({
  selector: 'app-outside-markup',
  template: '',
  host: { class: 'outside-markup', '[innerHTML]': 'cleaned()' },
})
export class OutsideMarkup {
  readonly markup = input<string | null>();

  private readonly sanitizer = inject(DomSanitizer);

  protected readonly cleaned = computed(() =>
    this.sanitizer.bypassSecurityTrustHtml(sanitiseMarkup(this.markup())),
  );
}
