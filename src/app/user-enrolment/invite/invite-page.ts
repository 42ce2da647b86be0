/*
 * Shows one form per kind of user under a tab bar, for adding or inviting depending on the route.
 * Each entry takes over the patient handed to it, if there is one, and starts a new visit; the
 * selected tab, the title and the details for the form are derived from that by signals. Leaving
 * clears what belonged to the visit. The flow services are provided by the component, so they live
 * and end with it. Questions about unsaved input and stepping back are passed to the form on show.
 */
import {
  Component,
  computed,
  effect,
  inject,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { inviteTabs, tabPrivileges } from '../../core/constants/invite-tabs';
import { RoutePaths } from '../../core/constants/route-paths';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { PermissionService } from '../../core/permissions/permission-service';
import { SharedService } from '../../core/state/shared-service';
import { NavController } from '../../core/ui/nav-controller';
import { type PageWithInput, UnsavedInput } from '../../core/unsent/unsaved-input';
import { PatientHandOver } from '../../patients';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { SegmentBarComponent, segment } from '../../shared-ui/segment-bar/segment-bar-component';
import { AddFlow } from '../flows/add-flow';
import { DuplicateCheck } from '../flows/duplicate-check';
import { EnrolmentDialogs } from '../flows/enrolment-dialogs';
import { InviteUserService } from '../flows/invite-user-service';
import { KnownPerson } from '../flows/known-person';
import { SubmissionChain } from '../flows/submission-chain';
import { InvitePartnerComponent } from '../partner/invite-partner-component';
import { ContactFlows } from '../patient/contact-flows';
import { ContactLoader } from '../patient/contact-loader';
import { InvitePatientComponent } from '../patient/invite-patient-component';
import type { HandedPatient } from '../patient/patient-drafts';
import { PatientFlows } from '../patient/patient-flows';
import { PatientLoader } from '../patient/patient-loader';
import { InviteStaffComponent } from '../staff/invite-staff-component';
import { StaffSignUp } from '../staff/staff-sign-up';

/** They ask and lead on after an answer, but not once this page has been left. */
const flows = [
  AddFlow,
  ContactFlows,
  ContactLoader,
  DuplicateCheck,
  EnrolmentDialogs,
  InviteUserService,
  KnownPerson,
  PatientFlows,
  PatientLoader,
  StaffSignUp,
  SubmissionChain,
];

/** Adds users at "/user/add", and invites them at any other address of its route. */
@Component({
  selector: 'app-invite',
  imports: [
    FooterComponent,
    HeaderComponent,
    InvitePartnerComponent,
    InvitePatientComponent,
    InviteStaffComponent,
    IonContent,
    SegmentBarComponent,
  ],
  providers: flows,
  templateUrl: './invite-page.html',
})
export class InvitePage implements PageWithInput {
  private readonly shared = inject(SharedService);
  private readonly permissions = inject(PermissionService);
  private readonly handOver = inject(PatientHandOver);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly unsaved = inject(UnsavedInput);

  /**
   * Read once from the snapshot, so an instance stays an add page or an invite page for its whole
   * life.
   */
  private readonly isAddPage =
    inject(ActivatedRoute).snapshot.paramMap.get('type') === RoutePaths.add;
  private readonly userPage = this.isAddPage ? RoutePaths.add : RoutePaths.invite;
  private readonly tabDetails = this.isAddPage
    ? AppConstants.addUserOptions
    : AppConstants.inviteUserOptions;
  private readonly searchOptions = this.isAddPage
    ? AppConstants.addUserOptions
    : AppConstants.defaultPatientSearchOptions;

  /** The page stays on the navigation stack; its forms, and whom they were about, must not. */
  protected readonly visits = signal<readonly AbortSignal[]>([]);
  private readonly handedOver = signal<HandedPatient | undefined>(undefined);
  protected readonly userDetails = computed(() => this.handedOver() ?? this.searchOptions);

  /**
   * Tabs without the privilege for this page's purpose are left out, so the list may be empty.
   */
  protected readonly tabs = computed(() =>
    inviteTabs
      .filter((tab) => this.permissions.userHasPermission(tabPrivileges[this.userPage][tab]))
      .map((tab) => segment(tab, this.tabDetails.tabText[tab])),
  );
  private readonly chosenTab = signal('patient');
  /**
   * The choice is kept even when it is not permitted. With 'patient' chosen and only staff and
   * partner permitted, the first of those is selected; with no tab permitted it is undefined.
   */
  protected readonly selectedTab = computed(() => {
    const permitted = this.tabs().map(({ value }) => value);
    return permitted.find((tab) => tab === this.chosenTab()) ?? permitted.at(0);
  });

  /**
   * Undefined while no form is shown, and a form may lack either method, hence the optional calls
   * below.
   */
  private readonly form = viewChild<Partial<PageWithInput>>('form');
  protected readonly mayLeaveForm = () => this.unsaved.mayLeave(this.form() ?? {});

  /** A form is in a later step, and the tab bar is hidden. */
  protected readonly displayTab = linkedSignal({
    source: this.selectedTab,
    // Every change of tab puts this back to false, so a new form starts with the tab bar visible.
    computation: () => false,
  });
  /** A patient who was opened from the search: there is nobody to add, of whichever kind. */
  protected readonly isEditing = computed(
    () => this.isAddPage && this.handedOver()?.type === AppConstants.inviteTab.patient,
  );
  /**
   * The order matters: editing a patient wins over any later step, and the contact titles apply
   * only on the add page while the tab bar is hidden.
   */
  protected readonly title = computed(() => {
    if (this.isEditing()) return 'TITLES.EDIT_PATIENT';
    if (!this.isAddPage || !this.displayTab()) return this.tabDetails.title;
    return this.handedOver()?.type === AppConstants.editAlternate
      ? 'TITLES.EDIT_ALTERNATE_CONTACT'
      : 'MENU.ADD_ALTERNATE_CONTACT';
  });

  constructor() {
    onPageEntry((_, visit) => {
      // Must be read before endHandOver, which closes the hand-over.
      const record = this.handOver.inviteUserData();
      this.handOver.endHandOver();
      this.handOver.userPage.set(this.userPage);
      this.handedOver.set(record);
      // A handed record belongs to the patient form, whichever tab was chosen on the last visit.
      if (record) this.chosenTab.set('patient');
      this.visits.set([visit]);
    });
    effect(() => {
      // A sign-out takes the privileges too, and has a page of its own to go to.
      const isRefused = this.visits().length > 0 && !this.selectedTab() && !!this.shared.userData();
      if (isRefused) void this.router.navigateByUrl(RoutePaths.home);
    });
  }

  ionViewDidLeave(): void {
    // If a visit held here is still running, the page has been entered again and its state must
    // stay.
    if (!this.visits().every(({ aborted }) => aborted)) return;
    this.visits.set([]);
    this.handedOver.set(undefined);
    this.displayTab.set(false);
  }

  hasUnsavedInput(): boolean {
    return !!this.form()?.hasUnsavedInput?.();
  }

  stepBack(): boolean {
    return !!this.form()?.stepBack?.();
  }

  protected goBack(): void {
    // A form in a later step goes back one step first; the page is left only when the form had
    // none to take.
    if (!this.stepBack()) this.navigation.back();
  }

  protected segmentChanged(tab: string): void {
    // The record was meant for the form being left. Without it userDetails falls back to the
    // search options and isEditing to false.
    this.handedOver.set(undefined);
    this.chosenTab.set(tab);
  }
}
