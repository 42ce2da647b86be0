/*
 * Shows the user's details as fields of the shared profile form, together with the people linked
 * to the user. The form, the draft and the derived view all come from the injected ProfileForm, so
 * this component keeps no copy and its changes are there for whoever else uses that object. Site
 * choices go back through load or change, depending on whether the selector or the user made them.
 */
import { Component, computed, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { formatCalendarDay } from '../../../core/helpers/dates';
import { CommonService } from '../../../core/ui/common-service';
import { TextService } from '../../../core/ui/text-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { FactListComponent } from '../../../shared-ui/fact-list/fact-list-component';
import { FieldComponent } from '../../../shared-ui/field/field-component';
import { PhoneFieldComponent } from '../../../shared-ui/field/phone-field-component';
import { SitesComponent } from '../../../shared-ui/sites/sites-component';
import { ProfileForm } from '../profile-form';
import { associatedPatientFacts, contactFacts } from '../profile-view';
import { ProfilePictureComponent } from './profile-picture-component';

@Component({
  selector: 'app-profile-info',
  imports: [
    FactListComponent,
    FieldComponent,
    FormField,
    PhoneFieldComponent,
    ProfilePictureComponent,
    SitesComponent,
    TranslatePipe,
  ],
  templateUrl: './profile-info-component.html',
  styleUrl: './profile-info-component.scss',
})
export class ProfileInfoComponent {
  private readonly common = inject(CommonService);
  private readonly texts = inject(TextService);

  protected readonly profile = inject(ProfileForm);
  protected readonly form = this.profile.userUpdateForm;
  protected readonly view = this.profile.view;

  protected readonly dobDate = computed(() => formatCalendarDay(this.profile.userDetails().dob));
  /** The patients whom the user acts for, and the user's own contacts. */
  protected readonly groups = computed(() => {
    // Associated users may be missing, while the contacts must be an array. Groups without people
    // are dropped, so no heading stands alone: no patients and two contacts give a single group,
    // with the plural heading.
    const { associatedUsers, alternateContacts: contacts, isWorkFlowAlternate } = this.view();
    const patients = associatedUsers ?? [];
    return [
      {
        heading: 'LABELS.ON_BEHALF_OF',
        people: patients.map((patient) => associatedPatientFacts(patient, isWorkFlowAlternate)),
      },
      {
        heading: contacts.length > 1 ? 'LABELS.ALTERNATE_CONTACTS' : 'LABELS.ALTERNATE_CONTACT',
        people: contacts.map(contactFacts),
      },
    ].filter(({ people }) => people.length > 0);
  });

  /** The selector reports the stored sites each time it is built; a choice made since stays. */
  protected initialSiteData(ids: readonly number[]): void {
    // An empty array counts as a choice already made, so a user who has cleared all sites doesn't
    // get the stored ones back.
    if (!this.profile.draft().selectedSiteIds) this.profile.load({ selectedSiteIds: ids });
  }

  /**
   * The user's own choice, recorded as a change and not as loaded data.
   */
  protected filterSitesData(selectedSiteIds: readonly number[]): void {
    this.profile.change({ selectedSiteIds });
  }

  /** Tells a patient why a field takes no typing. */
  protected checkPermission(event: Event, label: string): void {
    // Editable inputs are left alone, so the handler can sit on a field whether or not it is
    // locked.
    if (!(event.target as HTMLInputElement).readOnly) return;
    event.preventDefault();
    // Lead and field name are translated apart and joined into one sentence, with the full stop
    // added here.
    const [lead, field] = ['MESSAGES.CHECK_PERMISSION', label].map((key) =>
      this.texts.translate(key),
    );
    this.common.showToast({ message: `${lead} ${field}.`, color: 'dark' });
  }
}
