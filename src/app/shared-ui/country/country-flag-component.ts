import { Component, input } from '@angular/core';

/** The flag of a country by its two-letter code, in any letter case. */
@Component({
  selector: 'app-country-flag',
  template: `
    @if (code(); as code) {
      <img [src]="'assets/flags/' + code.toLowerCase() + '.svg'" alt="" loading="lazy" />
    }
  `,
  styles: `
    :host {
      display: block;
      flex: none;
      width: 24px;
      height: 18px;
      overflow: hidden;
      border-radius: 3px;
      box-shadow: 0 0 0 1px var(--vorabel-line);
    }
    img {
      display: block;
      width: 100%;
    }
  `,
})
export class CountryFlagComponent {
  readonly code = input<string>();
}
