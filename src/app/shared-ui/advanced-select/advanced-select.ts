import { Service, inject } from '@angular/core';
import { Modals } from '../../core/ui/modals';
import type { AdvancedSelectButtons } from './advanced-select-component';
import type { AdvancedSelectOption } from './select-entries';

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
  private readonly modals = inject(Modals);

  async choose(
    question: AdvancedSelectQuestion,
  ): Promise<readonly AdvancedSelectOption[] | undefined> {
    const result = await this.modals.ask<{ selectedData?: readonly AdvancedSelectOption[] }>({
      component: import('./advanced-select-component').then((m) => m.AdvancedSelectComponent),
      componentProps: question,
      cssClass: 'common-advanced-select',
      animated: true,
      label: question.headerTitle,
    });
    return result?.selectedData;
  }
}
