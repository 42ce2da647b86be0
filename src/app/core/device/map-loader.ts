import { DOCUMENT, Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';

/** Brings the maps script into the page, for address fields and for the places of visits. */
@Service()
export class MapLoader {
  private readonly document = inject(DOCUMENT);
  private isAsked = false;

  /** Without an address for the script, maps are left out. */
  loadGoogleMap({ mapScriptUrl, mapAPIKey } = environment): void {
    if (this.isAsked || !mapScriptUrl) return;
    this.isAsked = true;
    const address = new URL(mapScriptUrl, this.document.baseURI);
    if (mapAPIKey) address.searchParams.set('key', mapAPIKey);
    const script = this.document.createElement('script');
    script.src = address.href;
    script.async = true;
    this.document.head.append(script);
  }
}
