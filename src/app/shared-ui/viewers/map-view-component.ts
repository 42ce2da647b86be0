/*
 * Draws a road map centred on the first place it is given and puts a marker there. Without the map
 * library, or with an empty list of places, a message appears in the map's element instead. This
 * is settled once, after the first render, so a later change of the input does not move the map.
 */
import {
  Component,
  ElementRef,
  afterNextRender,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { MapLoader, MapLocation } from '../../core/device/map-loader';
import { Modals } from '../../core/ui/modals';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../header/header-plain-component';

/** A road map with one place on it; a page opens it through `Viewers`. */
@Component({
  selector: 'app-map-view',
  imports: [HeaderPlainComponent, TranslatePipe],
  template: `
    <app-header-plain type="rightCloseIcon" (close)="modals.close()" />
    <div #map class="map">
      @if (isMissing()) {
        <p>{{ 'MESSAGES.MAP_NOT_LOADED' | translate }}</p>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    .map {
      flex: 1;
      margin: 16px;
      overflow: hidden;
      border: 1px solid var(--vorabel-line);
      border-radius: 12px;
    }
    p {
      padding: 24px;
      color: var(--vorabel-text-secondary);
      font-size: 1rem;
      text-align: center;
    }
  `,
})
export class MapViewComponent {
  /** The first of them is shown. */
  readonly mapLocation = input.required<readonly MapLocation[]>();

  protected readonly modals = inject(Modals);
  private readonly loader = inject(MapLoader);
  private readonly map = viewChild.required<ElementRef<HTMLElement>>('map');
  protected readonly isMissing = signal(false);

  constructor() {
    // The map is drawn into a real element, which exists only once the template has rendered.
    afterNextRender(() => {
      // Read once and without waiting, so the library must be there before this view renders.
      const { maps } = this.loader;
      // An empty list leaves the place undefined, which the check below catches.
      const [place] = this.mapLocation();
      if (!maps || !place) {
        this.isMissing.set(true);
        return;
      }
      const options = { center: place, zoom: 16, mapTypeId: 'roadmap' } as const;
      const map = new maps.Map(this.map().nativeElement, options);
      new maps.Marker({ position: place, map });
    });
  }
}
