/*
 * Frames the form for the visitor's details with the header and footer of the booking. It keeps no
 * state of its own: when asked about unsaved input, it passes the question on to the form.
 */
import { Component, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { BookingFooterComponent } from '../frame/booking-footer-component';
import { BookingHeaderComponent } from '../frame/booking-header-component';
import { CreatePatientComponent } from './create-patient-component';

@Component({
  selector: 'app-appointment-booking',
  imports: [BookingFooterComponent, BookingHeaderComponent, CreatePatientComponent, IonContent],
  template: `
    <app-header />
    <ion-content><app-create-patient /></ion-content>
    <app-footer />
  `,
  host: { class: 'barlow-regular' },
})
export class AppointmentBookingPage implements PageWithInput {
  private readonly details = viewChild(CreatePatientComponent);

  /**
   * As long as the form is not rendered there is nothing to lose, so a missing child counts as
   * false.
   */
  hasUnsavedInput(): boolean {
    return !!this.details()?.hasUnsavedInput();
  }
}
