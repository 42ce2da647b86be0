import { Service, Type, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import type { MapLocation } from '../../core/device/map-loader';
import type { ViewerProps } from '../../core/files/file-actions';

/** Opens a picture, a PDF or a map over the page. What shows them loads when it is first needed. */
@Service()
export class Viewers {
  private readonly modals = inject(ModalController);

  async presentAdvancedViewerModal(
    props: ViewerProps & { name?: string; id?: number | string },
  ): Promise<void> {
    const { AdvancedViewerComponent } = await import('./advanced-viewer-component');
    await this.present(AdvancedViewerComponent, props);
  }

  async presentMap(mapLocation: readonly MapLocation[]): Promise<void> {
    const { MapViewComponent } = await import('./map-view-component');
    await this.present(MapViewComponent, { mapLocation });
  }

  private async present(component: Type<unknown>, componentProps: object): Promise<void> {
    const modal = await this.modals.create({
      component,
      componentProps: { ...componentProps },
    });
    // In a wide window the kit would make a small dialog of it.
    modal.style.setProperty('--width', '100%');
    modal.style.setProperty('--height', '100%');
    modal.style.setProperty('--border-radius', '0');
    await modal.present();
  }
}
