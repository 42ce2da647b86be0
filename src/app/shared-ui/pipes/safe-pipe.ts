import { Pipe, PipeTransform, inject } from '@angular/core';
import { DomSanitizer, SafeValue } from '@angular/platform-browser';
import { sanitiseMarkup } from '../../core/ui/sanitise-markup';
import { trustedAddress } from './trusted-address';

/**
 * Shows markup and addresses of servers and other users that the framework alone would strip or
 * refuse, after a check of its own. Any other kind counts as "html".
 */
@Pipe({ name: 'safe' })
export class SafePipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  transform(value: string | null | undefined, kind = 'html'): SafeValue {
    switch (kind) {
      case 'style':
        return this.sanitizer.bypassSecurityTrustStyle(value ?? '');
      case 'url':
        return this.sanitizer.bypassSecurityTrustUrl(trustedAddress(value));
      case 'resourceUrl':
        return this.sanitizer.bypassSecurityTrustResourceUrl(trustedAddress(value));
      default:
        return this.sanitizer.bypassSecurityTrustHtml(sanitiseMarkup(value));
    }
  }
}
