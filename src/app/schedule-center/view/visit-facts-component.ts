/*
 * Lists the facts of a visit as label and value, and makes a button of a value that has an address
 * or coordinates. A tap goes through showPlace, which opens the address in a maps app or on the
 * web, or else hands the coordinates to Viewers. The platform decides which link is built.
 */
import { Component, inject, input } from '@angular/core';
import { InAppBrowser } from '../../core/device/in-app-browser';
import { PlatformInfo } from '../../core/device/platform-info';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { Viewers } from '../../shared-ui/viewers/viewers';
import type { VisitFact } from './visit-facts';

const mapsOnWeb = 'https://www.google.com/maps?q=';
const mapApps: Record<string, string> = {
  ios: 'https://maps.apple.com/?q=',
  android: 'geo:0,0?q=',
};

/** Rows of a visit; those that name a place lead to a map. */
@Component({
  selector: 'app-visit-facts',
  imports: [TranslatePipe],
  template: `
    <dl>
      @for (fact of facts(); track fact.id) {
        <div>
          <dt>{{ fact.label | translate }}:</dt>
          <dd [id]="fact.id">
            @if (fact.address || fact.latLong) {
              <button type="button" (click)="showPlace(fact)">
                {{ fact.value }}<span>{{ 'LABELS.SHOW_ON_MAP' | translate }}</span>
              </button>
            } @else {
              <span>{{ fact.value }}</span>
            }
          </dd>
        </div>
      }
    </dl>
  `,
  styleUrl: './visit-facts-component.scss',
})
export class VisitFactsComponent {
  readonly facts = input.required<readonly VisitFact[]>();

  private readonly browser = inject(InAppBrowser);
  private readonly platform = inject(PlatformInfo);
  private readonly viewers = inject(Viewers);

  /**
   * The address wins when a fact has both. Without one latLong has text, since the template makes
   * a button only if one of the two is set.
   */
  protected showPlace({ address, latLong = '' }: VisitFact): void {
    if (address) this.openAddressInMaps(address);
    else this.showGoogleMapWithMarker(latLong);
  }

  private showGoogleMapWithMarker(latLong: string): void {
    // "12.5, 77.6" becomes lat 12.5 and lng 77.6; Number ignores the blank after the comma.
    const [lat, lng] = latLong.split(',').map(Number);
    void this.viewers.presentMap([{ lat, lng }]);
  }

  private openAddressInMaps(address: string): void {
    const query = encodeURIComponent(address);
    // A platform without an entry in mapApps gets the web link at once; if opening throws, the
    // same query is tried on the web.
    try {
      this.browser.openOutside((mapApps[this.platform.platformValue] ?? mapsOnWeb) + query);
    } catch {
      this.browser.openOutside(mapsOnWeb + query);
    }
  }
}
