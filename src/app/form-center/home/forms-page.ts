/*
 * Shows a tile for each worklist open to the user and asks for new counts on every entry. The
 * tiles are computed from the shared counts and the tenant's settings, while the result of the
 * request isn't used here.
 */
import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { InboxService } from '../../core/inbox/inbox-service';
import { SharedDateFilter } from '../../core/state/shared-date-filter';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ActionButtonComponent } from '../../shared-ui/action-button/action-button-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { SendFormButton } from '../send-form-button';

const { formTypes } = AppConstants;

/** The ways into the worklists, with their counts. */
@Component({
  selector: 'app-forms',
  imports: [
    ActionButtonComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './forms-page.html',
  styleUrl: './forms-page.scss',
})
export class FormsPage {
  private readonly dateFilter = inject(SharedDateFilter);
  private readonly inbox = inject(InboxService);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  protected readonly sendButton = inject(SendFormButton);

  protected readonly button = computed(() => this.sendButton.config());
  /**
   * Before there are counts, the empty object leaves each of them undefined and the default in
   * tile makes it 0. With { pending: 3 } the pending tile shows 3 and the others 0.
   */
  protected readonly tiles = computed(() => {
    const { pending, completed, archived, draft } = this.shared.formIndividualCounts() ?? {};
    // An array of one, so that a tile can be spread into the list just like the empty array that
    // leaves one out.
    const tile = (link: string, icon: string, label: string, count = 0) => [
      { link, icon, label, count },
    ];
    // The offline tile gets no count, so it stays at 0.
    return [
      ...tile(formTypes.pending, 'pending', 'LABELS.PENDING_FORMS', pending),
      ...tile(formTypes.completed, 'completed', 'LABELS.COMPLETED_FORMS', completed),
      ...tile(formTypes.archived, 'archived', 'LABELS.ARCHIVED_FORMS', archived),
      ...(this.settings.loggedUserIsPatient()
        ? []
        : tile(formTypes.draft, 'draft', 'LABELS.DRAFT_FORMS', draft)),
      ...(this.settings.isOfflineFormsEnabled()
        ? tile(formTypes.offline, 'draft', 'LABELS.OFFLINE_FORMS')
        : []),
    ];
  });

  /**
   * Ionic may keep a page alive beneath others, so this runs on each return, when a constructor
   * would not.
   */
  ionViewDidEnter(): void {
    this.getFormCounts();
    // The flag is cleared once used, or every later entry would throw away a date filter chosen
    // since the switch.
    if (this.shared.branchSwitched()) {
      this.dateFilter.resetSelectedDateFilterData();
      this.shared.branchSwitched.set(false);
    }
  }

  private getFormCounts(): void {
    // On the way to the offline forms there is nobody to ask.
    if (navigator.onLine) this.inbox.getMessageFormCounts(AppConstants.countTypes.forms);
  }
}
