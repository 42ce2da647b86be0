import { Service, Type, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import type { MapLocation } from '../../core/device/map-loader';
import type { ViewerProps } from '../../core/files/file-actions';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { Modals } from '../../core/ui/modals';

/** Opens a picture, a PDF or a map over the page. What shows them loads when it is first needed. */
@Service()
export class Viewers {
  private readonly modals = inject(Modals);

  presentAdvancedViewerModal(
    props: ViewerProps & { name?: string; id?: number | string },
  ): Promise<void> {
    const kind =
      props.type === AppConstants.documentTypes.pdf ? 'LABELS.DOCUMENT' : 'LABELS.PICTURE';
    const load = import('./advanced-viewer-component');
    return this.present(
      load.then((file) => file.AdvancedViewerComponent),
      props,
      props.name || kind,
    );
  }

  presentMap(mapLocation: readonly MapLocation[]): Promise<void> {
    const load = import('./map-view-component');
    return this.present(
      load.then((file) => file.MapViewComponent),
      { mapLocation },
      'LABELS.MAP',
    );
  }

  private readonly present = oneAtATime(
    async (component: Promise<Type<unknown>>, componentProps: object, name: string) => {
      const modal = await this.modals.create({
        component,
        componentProps: { ...componentProps },
        label: name,
      });
      // In a wide window the kit would make a small dialog of it.
      modal.style.setProperty('--width', '100%');
      modal.style.setProperty('--height', '100%');
      modal.style.setProperty('--border-radius', '0');
      await modal.present();
    },
  );
}
