/*
 * Opens the form for inviting a patient in a modal, as a caller that needs a patient for a form
 * would. Caller opens Host through Modals and emits what the modal was closed with; Host frames
 * the form and supplies its inputs. The Back button lies outside the form and calls its
 * backToSearch through the template reference.
 */
import { Component, inject, output } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { Modals } from '../../../src/app/core/ui/modals';
import { InvitePatientComponent } from '../../../src/app/user-enrolment';
import type { GalleryStates } from '../state';

@Component({
  imports: [InvitePatientComponent, IonContent],
  template: `
    <ion-content>
      <button type="button" (click)="patient.backToSearch()">Back</button>
      <app-invite-patient
        #patient
        formFacing="patient"
        tagId="601"
        [userDetails]="options"
        [otherDetails]="{ id: 12 }"
      />
    </ion-content>
  `,
})
class Host {
  /**
   * Freezes the shared constant itself, not a copy, and for as long as the page lives. A form that
   * assigned to one of its properties would throw here instead of quietly changing the options for
   * everyone. Nested objects stay writable.
   */
  protected readonly options = Object.freeze(AppConstants.formPatientSearchOptions);
}

@Component({ template: '<button type="button" (click)="open()">Open</button>' })
class Caller {
  readonly closed = output<unknown>();

  private readonly modals = inject(Modals);

  protected async open(): Promise<void> {
    const component = Host;
    // Nothing is emitted while the modal is open: the event comes once it has closed, with its
    // result as the value.
    this.closed.emit(await this.modals.askUntilClosed({ component, label: 'Create patient' }));
  }
}

export const states: GalleryStates = {
  'for-a-form': { component: Caller, as: 'nurse' },
};
