import { DOCUMENT, Service, inject } from '@angular/core';
import { environment } from '../../../environments/environment';
import { loadOutsideScript } from './outside-script';

/** The calls that the app makes of the maps script. */
export interface Maps {
  Map: new (
    place: HTMLElement,
    options: { center: MapLocation; zoom: number; mapTypeId: 'roadmap' },
  ) => object;
  Marker: new (options: { position: MapLocation; map: object }) => object;
}

export interface MapLocation {
  lat: number;
  lng: number;
}

/** Brings the maps script into the page, for address fields and for the places of visits. */
@Service()
export class MapLoader {
  private readonly document = inject(DOCUMENT);
  private isAsked = false;

  /** Missing until the script is there, and where maps are left out. */
  get maps(): Maps | undefined {
    return (this.document.defaultView as { google?: { maps?: Maps } } | null)?.google?.maps;
  }

  /** Without an address for the script, maps are left out. */
  loadGoogleMap(settings = environment): void {
    const { mapScriptUrl, mapAPIKey } = settings;
    if (this.isAsked || !mapScriptUrl) return;
    this.isAsked = true;
    const address = new URL(mapScriptUrl, this.document.baseURI);
    if (mapAPIKey) address.searchParams.set('key', mapAPIKey);
    loadOutsideScript(this.document, address.href).catch(() => {
      this.isAsked = false;
      // It is asked for once, at the start, and phones often start without a network.
      addEventListener('online', () => this.loadGoogleMap(settings), { once: true });
    });
  }
}
