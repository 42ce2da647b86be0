/*
 * Shows who one patient is and links onward to the other pages about them. The id comes from the
 * route and the record from `loadPatientDetailsData`, which follows the same URL parameter, and
 * the displayed values are computed from these signals. The record is undefined while it loads and
 * after a failure, so the values drawn from it all have a fallback, whereas the links need only
 * the id.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { RoutePaths } from '../../core/constants/route-paths';
import { formatCalendarDay } from '../../core/helpers/dates';
import { webAddress } from '../../core/helpers/web-address';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { CountYearPipe } from '../../shared-ui/pipes/count-year-pipe';
import { loadPatientDetailsData, routePatientId } from './route-patient';

/** Who the patient is, and the ways to their demographics and documents. */
@Component({
  selector: 'app-patient-activity-profile',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './patient-activity-profile-page.html',
  styleUrl: './patient-activity-profile-page.scss',
})
export class PatientActivityProfilePage {
  private readonly texts = inject(TextService);
  /**
   * `requireSync` holds because `routePatientId` starts with the route's snapshot; without a
   * synchronous first value `toSignal` would throw.
   */
  private readonly patientID = toSignal(routePatientId(), { requireSync: true });

  protected readonly patient = loadPatientDetailsData();
  protected readonly patientActivityDetails = this.patient.record;
  /**
   * The bundled picture stands in while there is no record, and whenever `webAddress` gives null
   * or undefined for the avatar.
   */
  protected readonly picture = computed(
    () => webAddress(this.patientActivityDetails()?.avatar) ?? 'assets/images/no-avatar.png',
  );
  protected readonly patientMRN = computed(() =>
    String(this.patientActivityDetails()?.patientIdentity?.IdentityValue ?? ''),
  );
  protected readonly birthDay = computed(() =>
    formatCalendarDay(this.patientActivityDetails()?.dateOfBirth),
  );
  /**
   * An empty part is dropped together with its separator: gender "F" and 40 years read "F / 40"
   * plus the translated unit, while "F" without a known age reads just "F".
   */
  protected readonly genderAndAge = computed(() => {
    const { gender, dateOfBirth } = this.patientActivityDetails() ?? {};
    const years = new CountYearPipe().transform(dateOfBirth);
    const age = years === '' ? '' : `${years} ${this.texts.translate('LABELS.YRS')}`;
    return [gender, age].filter(Boolean).join(' / ');
  });
  protected readonly entries = computed(() => [
    {
      label: 'LABELS.DEMOGRAPHIC_PROFILE',
      icon: 'assets/icon/demographic-profile.png',
      link: `/${RoutePaths.pahActivityDemographicProfile}${this.patientID()}`,
    },
    {
      label: 'LABELS.DOCUMENTS',
      icon: 'assets/icon/documents.png',
      link: `${RoutePaths.patientActivity}/documents/${this.patientID()}`,
    },
  ]);
}
