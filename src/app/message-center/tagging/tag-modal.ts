import { Service, inject } from '@angular/core';
import { Modals } from '../../core/ui/modals';
import type { TagModalParams, TagModalResult } from './tag-records';

/** Opens the tag modal, whose code loads then. */
@Service()
export class TagModal {
  private readonly modals = inject(Modals);

  /** Nothing when the user cancels. */
  async open(params: TagModalParams): Promise<TagModalResult | undefined> {
    return this.modals.askUntilClosed<TagModalResult>({
      component: import('./tag-component').then((m) => m.TagComponent),
      componentProps: { params },
      label: 'BUTTONS.TAG_MESSAGE',
    });
  }
}
