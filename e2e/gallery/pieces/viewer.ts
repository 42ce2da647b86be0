/*
 * Opens the app's viewers from a bare page: one button for the file that the state names, another
 * for a map with a single position. Before the file viewer is asked for, the busy overlay goes up,
 * and it ends once a modal has appeared. The PDF comes from no server: `carePlan` writes it as
 * text, and it gets an object URL when the module loads.
 */
import { Component, inject, input } from '@angular/core';
import { MapLoader } from '../../../src/app/core/device/map-loader';
import { BusyOverlay } from '../../../src/app/core/state/busy-overlay';
import { Viewers } from '../../../src/app/shared-ui/viewers/viewers';
import { AppLoader } from '../../../src/app/shell/app-loader';
import type { GalleryStates } from '../state';

/** A page from which the viewer opens, under the app's own busy overlay. */
@Component({
  imports: [AppLoader],
  template: `
    <app-loader />
    <button type="button" (click)="open()">Open</button>
    <button type="button" (click)="viewers.presentMap([{ lat: 40.7, lng: -74 }])">Map</button>
  `,
})
class ViewerHost {
  readonly url = input('');
  readonly type = input('image');
  protected readonly viewers = inject(Viewers);
  private readonly overlay = inject(BusyOverlay);

  constructor() {
    inject(MapLoader).loadGoogleMap();
  }

  /**
   * `begin()` runs right here, and what it returns becomes the listener. `once` takes the listener
   * off after the first modal, so a later one does not end the same overlay again.
   */
  protected open(): void {
    // Most pages have work of their own, which ends while the file is still on its way.
    document.addEventListener('ionModalDidPresent', this.overlay.begin(), { once: true });
    void this.viewers.presentAdvancedViewerModal({ url: this.url(), type: this.type() });
  }
}

const component = ViewerHost;

/**
 * `carePlan` can be called above its definition because function declarations are hoisted.
 */
export const states: GalleryStates = {
  picture: { component, inputs: { url: 'assets/images/no-avatar.png' } },
  'missing-picture': { component, inputs: { url: 'assets/images/none.png' } },
  pdf: { component, inputs: { type: 'pdf', url: URL.createObjectURL(carePlan(12)) } },
};

/** Readers find their way in it without the table that a file from a server ends with. */
function carePlan(count: number): Blob {
  const numbers = Array.from({ length: count }, (_, index) => index + 1);
  // Objects 1 to 3 are the catalogue, the page tree and the font. Page n takes 10n and its content
  // 10n + 1, so page 12 has 120 and 121, and no numbers collide.
  const pages = numbers.map((number) => {
    // `/Length` below counts bytes, and `text.length` matches that only while the text stays plain
    // ASCII.
    const text = `BT /F1 22 Tf 72 700 Td (Care plan, page ${number}) Tj /F1 11 Tf 0 -40 Td
      (Flush the line with 10 ml of saline before and after each dose.) Tj ET`;
    return `${number * 10} 0 obj <</Type/Page /Parent 2 0 R /MediaBox [0 0 612 792]
      /Resources <</Font <</F1 3 0 R>>>> /Contents ${number * 10 + 1} 0 R>> endobj
      ${number * 10 + 1} 0 obj <</Length ${text.length}>> stream\n${text}\nendstream endobj`;
  });
  // The order of these references is the order of the pages, and `/Count` must agree with how many
  // there are.
  const kids = numbers.map((number) => `${number * 10} 0 R`).join(' ');
  const file = `%PDF-1.4
    1 0 obj <</Type/Catalog /Pages 2 0 R>> endobj
    2 0 obj <</Type/Pages /Count ${count} /Kids [${kids}]>> endobj
    3 0 obj <</Type/Font /Subtype/Type1 /BaseFont/Helvetica>> endobj
    ${pages.join('\n')}
    trailer <</Root 1 0 R>>`;
  return new Blob([file], { type: 'application/pdf' });
}
