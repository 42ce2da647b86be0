/*
 * Edits whom a visit is for, where it takes place and of what type it is. Options for the selects
 * are computed from the user's sites and the loaded visit types, and so fill in once these arrive.
 * Choosing a site or type affects more than one field, so those handlers pass the whole form
 * through a rule in the store instead of setting a single value.
 */
import { Component, computed, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { AppConstants } from '../../../core/constants/app-constants';
import type { CountryRow } from '../../../core/constants/country-list';
import { SharedService } from '../../../core/state/shared-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { findCountry } from '../../../shared-ui/country/find-country';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { PhoneFieldComponent } from '../../../shared-ui/field/phone-field-component';
import { SwitchRowComponent } from '../../../shared-ui/field/switch-row-component';
import { SitesComponent } from '../../../shared-ui/sites/sites-component';
import { SelectFieldComponent } from '../../../shared-ui/field/select-field-component';
import { resetVisitType, siteChange, visitationTypeChange } from '../rules/form-changes';
import { isChairVisit } from '../rules/statuses';
import { VisitChoosers } from '../services/visit-choosers';
import { VisitLoader } from '../services/visit-loader';
import { VisitStore } from '../services/visit-store';
import { ChooserFieldComponent } from '../../chooser-field-component';

@Component({
  selector: 'app-patient-information',
  imports: [
    ChooserFieldComponent,
    FieldComponent,
    FormField,
    PhoneFieldComponent,
    SelectFieldComponent,
    SitesComponent,
    SwitchRowComponent,
    TranslatePipe,
  ],
  templateUrl: './patient-information-component.html',
  styleUrl: './section.scss',
  styles: 'app-sites { display: block; margin-bottom: 24px; }',
})
export class PatientInformationComponent {
  private readonly loader = inject(VisitLoader);
  private readonly user = inject(SharedService).userData;

  protected readonly choosers = inject(VisitChoosers);
  protected readonly store = inject(VisitStore);
  protected readonly page = AppConstants.createVisitPage;

  protected readonly isChairVisit = computed(() => isChairVisit(this.store.form()));
  /**
   * Both values are needed, because countries may share a dial code, as the United States and
   * Canada do with +1.
   */
  protected readonly country = computed(() => {
    const { countryId, countryIsoCode } = this.store.form();
    return findCountry(countryId, countryIsoCode);
  });
  /**
   * Empty until the user's data is there.
   */
  protected readonly sites = computed(() =>
    (this.user()?.mySites ?? []).map(({ id, name }) => ({ value: Number(id), text: name ?? '' })),
  );
  /**
   * The type's own `visitType` wins over its `id`: with a `visitType` of 3 and an `id` of 7 the
   * value is "3", and without a `visitType` it is "7".
   */
  protected readonly visitTypes = computed(() =>
    this.loader
      .visitTypes()
      .map(({ id, visitType, name }) => ({ value: String(visitType ?? id), text: name })),
  );

  protected siteChange(siteId: string): void {
    const user = {
      countryId: this.loader.ownCountryId(),
      staysAssigned: this.store.rights().isAssignedToDisabledByPermission,
    };
    // The select hands over text, while the form keeps a number. An emptied choice turns into 0,
    // which is no site.
    this.store.change((form, context) => siteChange(form, Number(siteId), user, context));
  }

  protected countryChange(country: CountryRow | undefined): void {
    // Dial code and country code are set together so that they can't contradict each other.
    // Without a country both stay as they were.
    if (country) this.store.set({ countryId: country.dialCode, countryIsoCode: country.code });
  }

  protected visitationTypeChange(type: string): void {
    // An empty type means that the choice was taken back, which has a rule of its own.
    this.store.change((form) => (type ? visitationTypeChange(form, type) : resetVisitType(form)));
    this.store.touch('visitationType');
  }
}
