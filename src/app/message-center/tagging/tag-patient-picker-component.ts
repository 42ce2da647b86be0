/*
 * Shows the rows of a search that is handed in, one button for each patient, and closes the modal
 * with the patient whose button is tapped. It keeps no state of its own: rows come from the
 * search, and the marked row from the selectedUser input.
 */
import { Component, inject, input } from '@angular/core';
import { generateLabel } from '../../core/ui/display-names';
import { Modals } from '../../core/ui/modals';
import { TextService } from '../../core/ui/text-service';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';
import { PeopleSearch } from '../people-search/people-search';
import { PeopleSearchComponent } from '../people-search/people-search-component';
import type { TagPatient } from './tag-records';

/** Closes with the tapped patient. Its search belongs to the tag modal, and so outlives it. */
@Component({
  selector: 'app-tag-patient-picker',
  imports: [HeaderPlainComponent, PeopleSearchComponent],
  template: `
    <app-header-plain headerTitle="TITLES.SELECT_PATIENT" (close)="close()" />
    <app-people-search
      placeholder="PLACEHOLDERS.SEARCH_PATIENTS"
      [search]="search()"
      [showSites]="enableSearch()"
      [showSearch]="enableSearch()"
      [singleSite]="true"
    >
      @for (patient of search().list.rows(); track patient.userId) {
        @let isChosen = patient.userId === selectedUser();
        <button
          type="button"
          [class.chosen]="isChosen"
          [attr.aria-current]="isChosen"
          (click)="close(patient)"
        >
          {{ label(patient) }}
        </button>
      }
    </app-people-search>
  `,
  styles: `
    @use 'chooser-styles' as chooser;

    button {
      @include chooser.row;
    }
  `,
})
export class TagPatientPickerComponent {
  readonly search = input.required<PeopleSearch<TagPatient>>();
  /**
   * One flag governs both the sites and the search field. When it is false, the rows already in
   * the search can still be tapped.
   */
  readonly enableSearch = input(true);
  /**
   * Compared with userId by strict equality, so 61 and '61' would not mark the row.
   */
  readonly selectedUser = input<TagPatient['userId']>();

  private readonly modals = inject(Modals);
  private readonly texts = inject(TextService);

  /**
   * Built by generateLabel for each row, while the tag modal prefers formattedDisplayName where
   * one is set.
   */
  protected label(patient: TagPatient): string {
    return generateLabel(this.texts, patient);
  }

  protected close(patient?: TagPatient): void {
    void this.modals.close(patient);
  }
}
