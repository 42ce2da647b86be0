/*
 * Shows one admission under two tabs, its details and the patient's addresses for it, and stays
 * usable when the same instance is entered again. On each entry the constructor's callback looks
 * at the navigation state: a stamped admission is shown, an empty return keeps the present one,
 * and with neither the user is sent elsewhere. Showing an admission passes it to `opened`, whose
 * stream fetches the details and feeds `facts`. Unsaved text lives in the embedded address list,
 * so the page passes questions about it on.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { EMPTY, Subject, catchError, startWith, switchMap, tap } from 'rxjs';
import { RoutePaths } from '../../core/constants/route-paths';
import { isBlank } from '../../core/helpers/blank';
import { AdmissionRecord } from '../../core/people/admission-choice';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { FactListComponent } from '../../shared-ui/fact-list/fact-list-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { AddressListComponent } from '../addresses/address-list-component';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { type PageWithInput, UnsavedInput } from '../../core/unsent/unsaved-input';
import { SegmentBarComponent, segment } from '../../shared-ui/segment-bar/segment-bar-component';
import { PatientHeadingComponent } from '../shared/patient-heading-component';
import { PatientHandOver } from '../hand-over/patient-hand-over';
import type { AdmissionDetailsState } from './admission-list-component';
import { admissionFacts } from './admission-rules';
import { AdmissionService } from './admission-service';

const details = segment('admission-details', 'ADMISSION.LABELS.ADMISSION_DETAILS');
const addresses = segment('address-details', 'TITLES.ADDRESS_DETAILS');

/** One admission, and the patient's addresses for it. */
@Component({
  selector: 'app-admission-details',
  imports: [
    AddressListComponent,
    FactListComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    PatientHeadingComponent,
    SegmentBarComponent,
  ],
  templateUrl: './admission-details-page.html',
  styleUrl: './admission-details-page.scss',
})
export class AdmissionDetailsPage implements PageWithInput {
  private readonly admissions = inject(AdmissionService);
  private readonly common = inject(CommonService);
  private readonly handOver = inject(PatientHandOver);
  private readonly settings = inject(TenantSettings);
  /**
   * A Subject doesn't repeat what it emitted. `admissionDetails` subscribes while the fields are
   * set up, and so before the constructor can send the first admission.
   */
  private readonly opened = new Subject<AdmissionRecord>();
  private readonly unsaved = inject(UnsavedInput);
  private readonly addressList = viewChild(AddressListComponent);
  /**
   * The list exists only while its tab is open; otherwise an empty object stands in, which has no
   * unsaved input to ask about.
   */
  protected readonly mayLeaveAddresses = () => this.unsaved.mayLeave(this.addressList() ?? {});

  protected readonly segments = [details, addresses];
  protected readonly selectedValue = signal(details.value);
  protected readonly showsDetails = computed(() => this.selectedValue() === details.value);
  protected readonly headerValue = computed(
    () => (this.showsDetails() ? details : addresses).title,
  );

  protected readonly state = signal<AdmissionDetailsState | undefined>(undefined);
  protected readonly hasFailed = signal(false);
  /**
   * `switchMap` drops the request for the previous admission, so its late reply can't show under
   * the next patient. `startWith` clears the old facts at once; it comes after `tap`, so its
   * undefined isn't judged as a blank reply.
   */
  private readonly admissionDetails = toSignal(
    this.opened.pipe(
      switchMap(({ admissionId }) => {
        this.hasFailed.set(false);
        return this.admissions.getAdmission(admissionId).pipe(
          tap((admission) => this.hasFailed.set(isBlank(admission))),
          catchError(() => {
            // Caught inside the inner stream, so that a failure ends this request alone. Caught
            // further out, it would end the whole stream, and no later admission would load.
            this.hasFailed.set(true);
            return EMPTY;
          }),
          startWith(undefined),
        );
      }),
    ),
  );
  protected readonly facts = computed(() =>
    admissionFacts(this.admissionDetails() ?? {}, this.settings.showAdmissionTabInProfile),
  );

  constructor() {
    // A return without a usable state is normal while the page has an admission: after 61, coming
    // back with {} still shows 61. Only a page that has none redirects.
    onPageEntry<AdmissionDetailsState>((state) => {
      if (state.admission && this.handOver.isStamped(state))
        this.show(state as AdmissionDetailsState);
      else if (!this.state()) this.common.redirectPage(RoutePaths.patientActivity);
    });
  }

  hasUnsavedInput(): boolean {
    return !!this.addressList()?.hasUnsavedInput();
  }

  /**
   * Fetches the admission again without touching the chosen tab, so it also serves for another
   * try.
   */
  protected load({ admission }: AdmissionDetailsState): void {
    this.opened.next(admission);
  }

  private show(state: AdmissionDetailsState): void {
    this.state.set(state);
    // Leaving the address tab destroys its list, so nothing typed for the last patient carries
    // over to this one.
    this.selectedValue.set(details.value);
    this.load(state);
  }
}
