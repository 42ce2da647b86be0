/*
 * Collects a name, a birth date, an MRN and sites, has the flow create or find that patient, and
 * closes the surrounding modal with the result. Validation covers the typed fields, while the
 * sites sit in a signal of their own and are checked separately in isComplete. Only a recipient
 * from the flow closes the modal; without one the form keeps its input.
 */
import { Component, ElementRef, computed, inject, input, signal } from '@angular/core';
import { FieldTree, FormField, form, validate } from '@angular/forms/signals';
import { PlatformInfo } from '../../core/device/platform-info';
import { isBlank } from '../../core/helpers/blank';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { BirthDateFieldComponent } from '../../shared-ui/field/birth-date-field-component';
import { FieldComponent } from '../../shared-ui/field/field-component';
import { birthDateRule } from '../../shared-ui/field/field-rules';
import { TrimSpacesDirective } from '../../shared-ui/field/trim-spaces-directive';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { EnrolmentSettings } from '../flows/enrolment-settings';
import { CreatedRecipient, QuickPatientFlow } from './quick-patient-flow';

/** What the modal around the quick form closes with. All but `recipient` is what the host gave. */
export interface CreatedPatientResult {
  form?: unknown;
  recipient: CreatedRecipient;
  facing?: unknown;
  tagId?: unknown;
}

/** Creates the patient whom a form or a document is for, from the least that names them. */
@Component({
  selector: 'app-quick-patient',
  imports: [
    BirthDateFieldComponent,
    FieldComponent,
    FormField,
    SitesComponent,
    TranslatePipe,
    TrimSpacesDirective,
  ],
  providers: [EnrolmentDialogs, QuickPatientFlow],
  templateUrl: './quick-patient-component.html',
  styleUrl: '../fields/form-styles.scss',
})
export class QuickPatientComponent {
  readonly page = input.required<string>();
  readonly handedBack = input.required<Omit<CreatedPatientResult, 'recipient'>>();

  /**
   * Provided by this component, so the unanswered request that the flow remembers lasts only as
   * long as this form.
   */
  private readonly flow = inject(QuickPatientFlow);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef);
  protected readonly settings = inject(EnrolmentSettings);
  protected readonly isMobilePlatform = inject(PlatformInfo).isNative;

  protected readonly siteIds = signal<readonly number[]>([]);
  protected readonly virtualPatientForm = form(
    signal({ firstname: '', lastname: '', dob: '', mrn: '' }),
    (path) => {
      birthDateRule(path.dob);
      for (const field of [path.firstname, path.lastname, path.dob, path.mrn]) {
        // The MRN is the one field that can be optional. The setting is asked inside the
        // validator, not once while the form is being built.
        const isNeeded = () => field !== path.mrn || this.settings.isMRNFieldMandatory();
        validate(field, ({ value }) =>
          isNeeded() && isBlank(value()) ? { kind: 'required' } : null,
        );
      }
    },
  );
  /**
   * Sites count only for a clinic with several: a valid form with no site chosen is complete when
   * isMultiSite is false, and incomplete when it is true.
   */
  protected readonly isComplete = computed(
    () =>
      this.virtualPatientForm().valid() &&
      (this.siteIds().length > 0 || !this.settings.isMultiSite()),
  );

  protected readonly createVirtualPatient = oneAtATime(async () => {
    const patient = this.virtualPatientForm().value();
    const recipient = await this.flow.createVirtualPatient({
      ...patient,
      mrn: patient.mrn.trim(),
      siteIds: this.siteIds().join(','),
      page: this.page(),
    });
    // An undefined recipient makes the result undefined too, which leaves the modal open.
    // Otherwise the host gets back its own values with the recipient added.
    const result =
      recipient && ({ ...this.handedBack(), recipient } satisfies CreatedPatientResult);
    // The modal is looked up from this element outwards. Without an ion-modal around it, nothing
    // is dismissed.
    if (result) await this.host.nativeElement.closest('ion-modal')?.dismiss(result);
  });

  /** The colour of the field's border. */
  protected markOf(field: FieldTree<string>): string | null {
    // Valid fields are marked at once, touched or not, so an optional MRN shows success while
    // still empty. An invalid field stays unmarked until the user has touched it.
    if (field().valid()) return 'var(--ion-color-success)';
    return field().touched() ? 'var(--ion-color-danger)' : null;
  }
}
