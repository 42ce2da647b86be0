/*
 * Shows the answers of a submitted form from two inputs, the form open in the viewer and its
 * structured details. It keeps no state of its own: the right to edit, the lines above the answers
 * and the answers themselves are computed from the inputs, the user data and the tenant settings
 * by the plain functions of form-details. A wish to edit leaves as an event, without a value.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { AppConstants } from '../../../core/constants/app-constants';
import { SharedService } from '../../../core/state/shared-service';
import { TenantSettings } from '../../../core/state/tenant-settings';
import { OutsideMarkup } from '../../../core/ui/outside-markup';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { FactListComponent } from '../../../shared-ui/fact-list/fact-list-component';
import type { OpenForm } from '../viewer-state';
import {
  type StructuredForm,
  answeredFields,
  formInfoLines,
  mayEditSubmission,
} from './form-details';

/** The answers of a submitted form. */
@Component({
  selector: 'app-form-details',
  imports: [FactListComponent, IonIcon, OutsideMarkup, TranslatePipe],
  templateUrl: './form-details-component.html',
  styleUrl: './form-details-component.scss',
})
export class FormDetailsComponent {
  readonly open = input.required<OpenForm>();
  readonly details = input.required<StructuredForm>();
  readonly edit = output();

  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);

  /**
   * A template sees only members of its class, so the imported constant has to be exposed here.
   */
  protected readonly kinds = AppConstants.formElementTypes;
  protected readonly mayEdit = computed(() =>
    mayEditSubmission(this.open().form, this.shared.userData()?.userId),
  );
  protected readonly formInfo = computed(() =>
    formInfoLines(this.open(), this.details(), this.settings.isMultiAdmissionsEnabled),
  );
  protected readonly structuredFormData = computed(() => answeredFields(this.details()));
}
