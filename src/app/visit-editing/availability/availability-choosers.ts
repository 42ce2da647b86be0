/*
 * Asks the user for the sites or kinds of availability and turns stored ids back into names. Both
 * uses start from the same step, which marks the options whose ids are chosen: the choosers hand
 * the marked options to the select dialog and read the ids of the selected ones from its answer,
 * while the name lists read the names of the marked ones directly. No choice is kept here, so the
 * caller passes the current ids each time.
 */
import { Service, inject } from '@angular/core';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import type { Id } from '../../core/helpers/ids';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import {
  AdvancedSelect,
  AdvancedSelectQuestion,
} from '../../shared-ui/advanced-select/advanced-select';

/**
 * The sites and kinds by which availability is filtered. The choosers answer with the chosen ids, or
 * with nothing when they were closed without a result.
 */
@Service()
export class AvailabilityChoosers {
  private readonly select = inject(AdvancedSelect);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);

  hasSites(): boolean {
    return this.settings.isEnableConfig(ConfigKeys.enableMultiSite);
  }

  siteNames(ids: readonly Id[]): string[] {
    return namesOf(marked(this.settings.getSites(), ids));
  }

  kindNames(ids: readonly Id[]): string[] {
    return namesOf(marked(this.kinds(), ids));
  }

  /** With check boxes the chosen site can be unticked again. */
  site(chosen: readonly Id[], { hideCheckbox = false } = {}): Promise<Id[] | undefined> {
    return this.choose({
      options: marked(this.settings.getSites(), chosen),
      headerTitle: this.texts.translate('TITLES.SITES'),
      showSearch: true,
      singleSelect: true,
      hideCheckbox,
    });
  }

  kind(chosen: readonly Id[], without?: string): Promise<Id[] | undefined> {
    // `without` leaves a kind out after the marking, so it isn't offered even if it is among the
    // chosen ids.
    return this.choose({
      options: marked(this.kinds(), chosen).filter(({ id }) => id !== without),
      headerTitle: this.texts.translate('TITLES.AVAILABILITY'),
      buttons: { selectAll: true, clearAll: true, done: true },
    });
  }

  private kinds() {
    return AppConstants.availability.map(({ id, name }) => ({
      id,
      name: this.texts.translate(name),
    }));
  }

  private async choose(question: AdvancedSelectQuestion): Promise<Id[] | undefined> {
    const options = await this.select.choose(question);
    // A dialog closed without a result stays `undefined`, whereas an empty list means that nothing
    // was left selected. Callers must not treat the two alike.
    return options?.filter(({ selected }) => selected).map(({ id }) => id);
  }
}

function marked(options: readonly { id: Id; name: string }[], ids: readonly Id[]) {
  // Ids are compared as text, so a chosen 3 marks an option with the id "3".
  const chosen = ids.map(String);
  return options.map((option) => ({ ...option, selected: chosen.includes(String(option.id)) }));
}

function namesOf(options: ReturnType<typeof marked>): string[] {
  // Names come in the order of the options, not of the ids, and an id without an option is
  // dropped.
  return options.filter(({ selected }) => selected).map(({ name }) => name);
}
