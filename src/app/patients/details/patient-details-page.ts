/*
 * Shows one person from the navigation state and hands them on when a button is pressed. On entry
 * a new state is accepted only with this session's stamp; `enter` then pairs the person with a
 * `PatientContext`, keeps both in `shown` and copies the context into `PatientHandOver`, where tag
 * names are added later. `view` derives header, rows, message and buttons from `shown`, so it is
 * undefined until an entry succeeds. `inviteUser` fills the hand-over before it navigates, because
 * the next page starts from there.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { RoutePaths } from '../../core/constants/route-paths';
import { isBlank } from '../../core/helpers/blank';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import type { AlternateListState } from '../contacts/alternate-contact.records';
import { PatientContext, patientContextOf } from '../hand-over/patient-context';
import { PatientHandOver } from '../hand-over/patient-hand-over';
import { PatientPaths } from '../hand-over/patient-paths';
import type { PatientRecord } from '../search/patient-search.records';
import { UserTagsClient, pickUserTags } from '../search/user-tags-client';
import { FactListComponent } from '../../shared-ui/fact-list/fact-list-component';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { logError } from '../../core/http/log-error';
import { NavController } from '../../core/ui/nav-controller';
import { detailsRows, detailsTitle } from './details-rows';
import {
  PatientDetailsState,
  detailsButtons,
  getDisplayMessage,
  inviteTarget,
  isContact,
} from './details-rules';

/** A patient, a caregiver or an alternate contact, and the ways to invite or edit them. */
@Component({
  selector: 'app-patient-details',
  imports: [FactListComponent, FooterComponent, HeaderComponent, IonContent, TranslatePipe],
  templateUrl: './patient-details-page.html',
  styleUrl: './patient-details-page.scss',
})
export class PatientDetailsPage {
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);
  private readonly texts = inject(TextService);
  private readonly handOver = inject(PatientHandOver);
  private readonly tags = inject(UserTagsClient);
  private readonly navigation = inject(NavController);

  /** With the page's own context: the shared one may be another patient's when the user is back. */
  private readonly shown = signal<(PatientDetailsState & { context: PatientContext }) | undefined>(
    undefined,
  );

  protected readonly view = computed(() => {
    const shown = this.shown();
    if (!shown) return undefined;
    const { patient, displayData, context } = shown;
    // For a contact these are the names of the patient they belong to, not the contact's own.
    const { firstname, lastname } = context.patientNewInfo;
    const whose = { label: 'GENERAL.PATIENT', value: `${firstname} ${lastname}` };
    const viewer = {
      userPage: displayData.userPage,
      tenantId: this.shared.userData()?.tenantId,
      workflow: this.tenant.getConfigValue(ConfigKeys.defaultPatientsWorkflow),
    };
    const isMultiSite = this.tenant.isEnableConfig(ConfigKeys.enableMultiSite);
    return {
      header: displayData.header,
      title: detailsTitle(patient),
      rows: [
        ...(isContact(patient) ? [whose] : []),
        ...detailsRows(patient, isMultiSite, (key) => this.texts.translate(key)),
      ],
      message: getDisplayMessage(patient, viewer),
      buttons: detailsButtons(patient, viewer),
    };
  });

  constructor() {
    // Without the current stamp, as when the user comes back, the page enters again with what it
    // showed, which makes that the shared context once more. With nothing shown, the empty object
    // makes `enter` leave the page.
    onPageEntry<PatientDetailsState>((state) =>
      this.enter(this.handOver.isStamped(state) ? state : (this.shown() ?? {})),
    );
  }

  protected inviteUser(kind: string): void {
    const shown = this.shown();
    if (!shown) return;
    const { patient } = shown;
    // Taken from the context because a contact's row has no `userid`.
    const patientId = shown.context.patientNewInfo.userid;
    // The shared context has the patient's tags, once they have come.
    const context = this.handOver.contextOf(patientId) ?? shown.context;
    if (isContact(patient)) {
      this.handOver.handOverContact(context, { type: kind, selectedAlternateContact: patient });
      void this.navigation.navigateForward(RoutePaths.addUser);
      return;
    }
    const target = inviteTarget(patient, kind);
    if (target === 'contacts') {
      // Sets the context alone, with no record: which contact is meant is chosen only in the list.
      this.handOver.setContext(context);
      const state: AlternateListState = { patientId, alternateInviteFromDetails: true };
      void this.navigation.navigateForward(PatientPaths.alternateContacts, { state });
    } else {
      this.handOver.handOverPatient(context, patient, target.type);
      void this.navigation.navigateForward(target.path);
    }
  }

  protected cancel(): void {
    this.navigation.back();
  }

  private enter({ patient, displayData }: Partial<PatientDetailsState>): void {
    // Resolved before `shown` changes, because `contextFor` may need the context of what was shown
    // until now.
    const context = patient && this.contextFor(patient);
    if (!patient || !displayData || !context) {
      // Clearing first empties the view, so no earlier person stays on display while the page goes
      // back.
      this.shown.set(undefined);
      this.cancel();
      return;
    }
    this.shown.set({ patient, displayData, context });
    // Has to come before the tags are asked for: `setTags` drops them unless the shared context is
    // this patient's.
    this.handOver.setContext(context);
    if (!isContact(patient)) this.getTagDetails(patient);
  }

  /** A contact's row says little about its patient, so that context has to be at hand already. */
  private contextFor(person: PatientDetailsState['patient']): PatientContext | undefined {
    if (!isContact(person)) return patientContextOf(person, this.shared.userData()?.tenantId ?? '');
    // The shared context is preferred, since it may have the tags already; the page's own one
    // serves only for the same patient. With 131 shared and 103 shown, a contact of 103 gets the
    // shown context, while a contact of a third patient gets none and `enter` goes back.
    const own = this.shown()?.context;
    const isOwn = String(own?.patientNewInfo.userid) === String(person.patientId);
    return this.handOver.contextOf(person.patientId) ?? (isOwn ? own : undefined);
  }

  private getTagDetails({ userid, userTags }: PatientRecord): void {
    if (isBlank(userTags)) return;
    // The reply may come after another patient was opened, so `userid` goes along for `setTags` to
    // compare. On failure only the names are missing: the ids remain in the context's `userTags`.
    this.tags.getUserTags('', AppConstants.patientGroupId).subscribe({
      next: (rows) => this.handOver.setTags(userid, pickUserTags(userTags, rows)),
      error: logError,
    });
  }
}
