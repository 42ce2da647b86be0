import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { PlatformInfo } from '../../core/device/platform-info';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { PageExits } from '../page/page-exits';
import { DesignStore } from './design-store';
import { signerChooserForm } from './signers';

/** Back, the signer whom new fields are for, and Send. */
@Component({
  selector: 'app-design-header',
  imports: [IonIcon, IonSelect, IonSelectOption, TranslatePipe],
  templateUrl: './design-header.html',
  styleUrl: './design-header.scss',
})
export class DesignHeader {
  protected readonly store = inject(DesignStore);
  protected readonly exits = inject(PageExits);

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
