import { Pipe, PipeTransform, inject } from '@angular/core';
import { DomSanitizer, SafeValue } from '@angular/platform-browser';
import { sanitiseMarkup } from '../../core/ui/sanitise-markup';
import { trustedUrl } from './trusted-url';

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
        return this.sanitizer.bypassSecurityTrustUrl(trustedUrl(value));
      case 'resourceUrl':
        return this.sanitizer.bypassSecurityTrustResourceUrl(trustedUrl(value));
      default:
        return this.sanitizer.bypassSecurityTrustHtml(sanitiseMarkup(value));
    }
  }
}
