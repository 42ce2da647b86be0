import { Service, inject } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { AdvancedSelectButtons, AdvancedSelectComponent } from './advanced-select-component';
import { AdvancedSelectOption } from './select-entries';

export interface AdvancedSelectQuestion {
  options: readonly AdvancedSelectOption[];
  headerTitle: string;
  showSearch?: boolean;
  infoMsg?: string;
  buttons?: Readonly<AdvancedSelectButtons>;
  singleSelect?: boolean;
  hideCheckbox?: boolean;
}

/**
 * Lets the user choose from a list. The answer holds every option with its mark; there is none when
 * the user leaves without a choice.
 */
@Service()
export class AdvancedSelect {
  private readonly modals = inject(ModalController);

  async choose(
    question: AdvancedSelectQuestion,
  ): Promise<readonly AdvancedSelectOption[] | undefined> {
    const modal = await this.modals.create({
      component: AdvancedSelectComponent,
      componentProps: question,
      cssClass: 'common-advanced-select',
      animated: true,
      htmlAttributes: { 'aria-label': question.headerTitle },
    });
    await modal.present();
    const { data } = await modal.onWillDismiss<{
      selectedData?: readonly AdvancedSelectOption[];
    }>();
    return data?.selectedData;
  }
}
