/*
 * Shows the top bar of the design view, with the form to choose a signer and the texts of its
 * chooser. The store holds the state; this class only prepares what the template needs, once at
 * creation.
 */
import { CUSTOM_ELEMENTS_SCHEMA, Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { defineCustomElement as defineSelect } from '@ionic/core/components/ion-select.js';
import { defineCustomElement as defineOption } from '@ionic/core/components/ion-select-option.js';
import { PlatformInfo } from '../../core/device/platform-info';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { PageExits } from '../page/page-exits';
import { DesignStore } from './design-store';
import { signerChooserForm } from './signers';

// The kit's components for them would bring the forms library into the app's first load.
defineSelect();
// Both tags are registered as the module loads. They have no Angular component behind them, hence
// the custom elements schema below.
defineOption();

/** Back, the signer whom new fields are for, and Send. */
@Component({
  selector: 'app-design-header',
  imports: [IonIcon, TranslatePipe],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  templateUrl: './design-header.html',
  styleUrl: './design-header.scss',
})
export class DesignHeader {
  protected readonly store = inject(DesignStore);
  protected readonly exits = inject(PageExits);

  /**
   * Reads the signers and the design a single time, so the store must have been opened before this
   * component is created.
   */
  protected readonly form = signerChooserForm(
    this.store.documentSignersDetails.length,
    this.store.design.type.allowPendingApproveSignature,
    inject(PlatformInfo).platformValue === 'web',
  );
  protected readonly customAlertOptions = {
    header: inject(TextService).translate('TITLES.SELECT_A_SIGNER'),
    cssClass: 'select-option-alert',
  };
}
