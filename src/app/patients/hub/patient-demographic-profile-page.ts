/*
 * Shows a patient's demographics in segments that the user switches between. The facts, the custom
 * fields and the list of segments are computed from the loaded record and the tenant's settings.
 * `changeSegment` only stores a value, which `selected` then looks up among the segments that
 * exist at that moment. Questions about unsaved input are passed on to the address list, and
 * leaving the page resets the shared date filter.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { ConfigKeys } from '../../core/constants/config-keys';
import { SharedDateFilter } from '../../core/state/shared-date-filter';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import { type PageWithInput, UnsavedInput } from '../../core/unsent/unsaved-input';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { AddressListComponent } from '../addresses/address-list-component';
import { AdmissionListComponent } from '../admissions/admission-list-component';
import { FactListComponent } from '../../shared-ui/fact-list/fact-list-component';
import { SegmentBarComponent, segment } from '../../shared-ui/segment-bar/segment-bar-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { PatientHeadingComponent } from '../shared/patient-heading-component';
import { demographicFacts } from './patient-facts';
import { loadPatientDetailsData, routePatientId } from './route-patient';

/**
 * Built once, outside the class, because `segments` starts with this object and `selected` falls
 * back to it.
 */
const profile = segment('profile', 'TITLES.DEMOGRAPHICS', 'TITLES.PATIENT_PROFILE');
const admissions = segment('admission-details', 'ADMISSION.LABELS.ADMISSION_DETAILS');
const addresses = segment('address', 'TITLES.ADDRESS_DETAILS');

/** A patient's demographics, admissions, addresses and the clinic's own fields. */
@Component({
  selector: 'app-patient-demographic-profile',
  imports: [
    AddressListComponent,
    AdmissionListComponent,
    FactListComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    PatientHeadingComponent,
    SegmentBarComponent,
  ],
  templateUrl: './patient-demographic-profile-page.html',
  styles: `
    @use '../shared/patient-styles' as patient;

    .column {
      @include patient.column;
    }

    app-fact-list {
      @include patient.card;

      margin-top: 4px;
    }
  `,
})
export class PatientDemographicProfilePage implements PageWithInput {
  private readonly dateFilter = inject(SharedDateFilter);
  private readonly settings = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly unsaved = inject(UnsavedInput);
  private readonly addresses = viewChild(AddressListComponent);
  /**
   * An arrow function, so it keeps its `this` when handed on as a callback. The address list is
   * undefined while it isn't rendered, and an empty object then takes its place.
   */
  protected readonly mayLeaveAddresses = () => this.unsaved.mayLeave(this.addresses() ?? {});

  protected readonly patientID = toSignal(routePatientId(), { requireSync: true });
  protected readonly patient = loadPatientDetailsData();
  protected readonly patientActivityDetails = this.patient.record;
  /**
   * Until the record arrives an empty patient is passed, which gives rows without values instead
   * of an error.
   */
  protected readonly demographics = computed(() =>
    demographicFacts(this.patientActivityDetails() ?? {}, {
      isExternal: this.settings.isEnableConfig(ConfigKeys.enablePatientInfoFormThirdPartyApp),
      isMultiPartMRNEnabled: this.settings.isEnableConfig(ConfigKeys.enableMultiPartMRNEnabled),
      translate: (key) => this.texts.translate(key),
    }),
  );
  protected readonly customFields = computed(() =>
    (this.patientActivityDetails()?.patientCustomFields ?? []).map((field) => ({
      label: field.fieldName,
      value: field.fieldValue,
    })),
  );

  /** They may hold allergies, which nobody looks for behind a tab that doesn't say so. */
  private readonly clinicFields = computed(() => {
    // The tab is named after its fields: "Allergies" and "Diet" give one tab that reads
    // "Allergies, Diet". Without custom fields there is no tab.
    const names = this.customFields().map(({ label }) => label);
    return names.length > 0 ? [segment('more', names.join(', '), 'TITLES.PATIENT_PROFILE')] : [];
  });
  protected readonly segments = computed(() => [
    profile,
    ...(this.settings.isMultiAdmissionsEnabled ? [admissions] : []),
    addresses,
    ...this.clinicFields(),
  ]);
  /**
   * Holds the value and not the segment, because `clinicFields` makes a new object each time it is
   * recomputed.
   */
  private readonly selectedValue = signal(profile.value);
  /**
   * A chosen segment can vanish, as "more" does while another patient's record is loading; the
   * demographics are shown meanwhile. The stored value stays, so the segment is selected again if
   * it comes back.
   */
  protected readonly selected = computed(
    () => this.segments().find(({ value }) => value === this.selectedValue()) ?? profile,
  );

  /**
   * Ionic can keep a page in its stack after the user has left it, so waiting for destruction
   * would leave the shared filter set for whoever reads it next.
   */
  ionViewWillLeave(): void {
    this.dateFilter.resetSelectedDateFilterData();
  }

  /**
   * With no address list rendered the optional call gives undefined, which `!!` turns into false.
   */
  hasUnsavedInput(): boolean {
    return !!this.addresses()?.hasUnsavedInput();
  }

  protected changeSegment(value: string): void {
    this.selectedValue.set(value);
  }
}
