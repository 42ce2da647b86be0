import { Service, inject } from '@angular/core';
import { Modals } from '../../../core/ui/modals';
import type { FormViewData } from '../form-view-data';
import { type ChooserRequest, chooserModalId, chooserMode } from './chooser-request';
import { RecipientsComponent } from './recipients-component';

/** Opens the modal in which a form gets its patient or its recipients. */
@Service()
export class RecipientChooser {
  private readonly modals = inject(Modals);

  /** Nothing when it was closed, or has sent or downloaded the form itself. */
  async choose(request: ChooserRequest): Promise<FormViewData | undefined> {
    return this.modals.askUntilClosed<FormViewData>({
      id: chooserModalId,
      component: RecipientsComponent,
      componentProps: { request },
      label: chooserMode(request).title,
    });
  }
}
