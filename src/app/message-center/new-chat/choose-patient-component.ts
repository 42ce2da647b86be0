/*
 * Lists the patients found in the user's data and closes the modal with the `userId` of the tapped
 * one. Closing from the header passes no value, which a caller has to take as no choice.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { SharedService } from '../../core/state/shared-service';
import { Modals } from '../../core/ui/modals';
import { HeaderPlainComponent } from '../../shared-ui/header/header-plain-component';

/** Somebody who acts for several patients says which one a chat is about. */
@Component({
  selector: 'app-choose-patient',
  imports: [HeaderPlainComponent, IonContent],
  template: `
    <app-header-plain
      headerTitle="TITLES.MORE_THAN_ONE_PATIENT_FOUND"
      customClass="whole"
      (close)="modals.close()"
    />
    <ion-content>
      @for (patient of patients; track patient.userId) {
        <button
          type="button"
          id="choose-user"
          class="row"
          (click)="modals.close({ userId: patient.userId })"
        >
          {{ patient.firstName }} {{ patient.lastName }}
        </button>
      }
    </ion-content>
  `,
  styleUrl: './new-chat.scss',
})
export class ChoosePatientComponent {
  protected readonly modals = inject(Modals);
  /**
   * Read once when the component is created, so later changes to the user data don't reach an open
   * sheet. Without user data the list is empty and only the header shows.
   */
  protected readonly patients = inject(SharedService).userData()?.alternate_contact_patient ?? [];
}
