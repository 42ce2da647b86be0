/*
 * Feeds the header with the patient's name and a download address, both computed from the store's
 * requests so that they follow a newly loaded one. The store, the submission and the exits are
 * held for the template. A download is merely recorded as an activity here.
 */
import { Component, computed, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ActivityNames } from '../../core/constants/activity-names';
import { PlatformInfo } from '../../core/device/platform-info';
import { webAddress } from '../../core/helpers/web-address';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { DocumentActivities } from '../page/document-activities';
import { PageExits } from '../page/page-exits';
import { SigningStore } from './signing-store';
import { Submission } from './submission';

/** Back, the patient whom the document is about, and the signer's next step. */
@Component({
  selector: 'app-signing-header',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './signing-header.html',
  styles: `
    @use '../page/bars';
    @include bars.header;

    a.main {
      display: flex;
      align-items: center;
      text-decoration: none;
    }
  `,
})
export class SigningHeader {
  protected readonly store = inject(SigningStore);
  protected readonly submission = inject(Submission);
  protected readonly exits = inject(PageExits);
  private readonly activities = inject(DocumentActivities);
  private readonly isBrowser = inject(PlatformInfo).platformValue === 'web';

  protected readonly patientName = computed(() => {
    // A link opens the page without a row.
    const request = this.store.documentRootInfo() ?? this.store.documentInfo();
    // This is NaN or 0 when no patient is given, which makes the comparison below falsy.
    const signedFor = Number(request?.caregiverAssociatePatient);
    // With a caregiverAssociatePatient of 7, user 7 gets an empty name and user 5 gets the
    // patient's. If associatePatientDetails is set, the name is shown to both.
    const isAboutAnother =
      request?.document.associatePatientDetails || (signedFor && signedFor !== this.store.userId);
    return isAboutAnother ? request?.document.associatePatient : '';
  });
  /**
   * The value is false outside the browser or before the document is signed, and webAddress isn't
   * called then.
   */
  protected readonly downloadUrl = computed(
    () =>
      this.isBrowser && this.store.isSigned() && webAddress(this.store.documentInfo()?.downloadUrl),
  );

  protected downloadDoc(): void {
    const request = this.store.documentInfo();
    const data = { documentName: request?.displayText.text, id: request?.id };
    this.activities.track(ActivityNames.downloadDoc, ActivityNames.downloadDocDes, data);
  }
}
