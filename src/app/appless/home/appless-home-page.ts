/*
 * Shows the cards of pending, completed and downloadable items and of messages, which `HomeCards`
 * loads. The constructor subscribes to the shared events first and then loads each card; news of a
 * submitted form or document loads the pending and completed cards again. Each loaded pending list
 * lets `offerNextItem` take the waiting event and ask whether to go on to the next item. Without a
 * user none of this starts, and the page navigates to the stored link if there is one.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { filter, merge, timer } from 'rxjs';
import { AppConstants } from '../../core/constants/app-constants';
import { signatureStatus } from '../../core/constants/signature-status';
import { storageKeys } from '../../core/constants/storage-keys';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import { LogoutService } from '../../core/session/logout-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ThreadRowComponent, type RowContext } from '../../message-center';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ShortDateTimeDirective } from '../../shared-ui/pipes/short-date-time';
import { OtherDaysComponent } from '../../shared-ui/search-bar/other-days-component';
import { SearchBarComponent } from '../../shared-ui/search-bar/search-bar-component';
import { ApplessNavigationService } from '../appless-navigation-service';
import { HomeCard } from './home-card';
import { HomeCards, homeCards } from './home-cards';
import { HomeDownloads } from './home-downloads';
import {
  formStatusOf,
  getSenderName,
  isFormItem,
  keyOf,
  patientOf,
  type ApplessHomeItem,
} from './home-items';
import { nextItemOffer } from './next-item';

/** All that a patient with a home link has to do or can fetch. */
@Component({
  selector: 'app-appless-home',
  imports: [
    HeaderComponent,
    HomeCard,
    OtherDaysComponent,
    SearchBarComponent,
    ShortDateTimeDirective,
    ThreadRowComponent,
    TranslatePipe,
  ],
  providers: [HomeCards],
  templateUrl: './appless-home-page.html',
  styleUrls: ['../link-page.scss', './appless-home-page.scss'],
})
export class ApplessHomePage {
  private readonly common = inject(CommonService);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  /**
   * Comes from this component's own `providers`, so each page has its own filter and lists, and
   * they end with the page.
   */
  protected readonly cards = inject(HomeCards);
  protected readonly downloads = inject(HomeDownloads);
  protected readonly navigation = inject(ApplessNavigationService);

  protected readonly logoutService = inject(LogoutService);

  protected readonly user = this.shared.userData();
  protected readonly visibleCards = homeCards;
  protected readonly getSenderName = getSenderName;
  protected readonly isFormItem = isFormItem;
  protected readonly keyOf = keyOf;
  protected readonly patientOf = patientOf;
  protected readonly rowContext: RowContext = {
    isArchived: false,
    enableFlagging: false,
    namesPatients: mayActForSeveral(this.user),
    showsTags: false,
    siteLabelPdg: inject(TenantSettings).getSiteLabelBasedOnMultiAdmission('SITE'),
  };

  constructor() {
    inject(BusyOverlay).endStart('session');
    if (!this.user) {
      // After a reload the link lets its holder in again.
      sessionStorage.removeItem(storageKeys.appLessHomeLoggedIn);
      const link = sessionStorage.getItem(storageKeys.appLessHomeLink);
      if (link) void inject(Router).navigateByUrl(link, { replaceUrl: true });
      return;
    }
    // Has to come before the loads below: `pendingLoaded` is a plain subject and repeats nothing
    // for a late subscriber.
    this.cards.pendingLoaded.pipe(takeUntilDestroyed()).subscribe(() => void this.offerNextItem());
    this.setupPollingSubscriptions();
    // The cards load side by side, and none waits for another or fails with it.
    for (const { type } of homeCards) void this.cards.loadData(type);
    // What was finished a moment ago may reach the downloads a little later.
    timer(1000)
      .pipe(takeUntilDestroyed())
      .subscribe(() => void this.cards.loadData('downloadItems', true));
  }

  protected navigateToDetail(item: ApplessHomeItem): Promise<void> {
    if (isFormItem(item)) return this.navigation.navigateToForm(item.form, formStatusOf(item));
    // Only a completed document is marked editable and goes out with the signed status. A
    // 'document' or a 'downloadDocument' gets `isEditable: false` and the pending status.
    const isEditable = item.itemType === 'completedDocument';
    // The spread comes first, so the fields after it win over those of the item. Only the tenant
    // prefers the item's own value and falls back to the user's.
    const record = {
      ...item,
      senderTenant: item.senderTenant ?? this.user?.tenantId,
      displayLabel: item.name,
      signatureStatus: isEditable
        ? signatureStatus.signatureSignedStatus
        : signatureStatus.signaturePendingStatus,
      enableApplessWorkflow: '0',
      isEditable,
    };
    return this.navigation.navigateToDocument(record);
  }

  private setupPollingSubscriptions(): void {
    // `appLessHomeNext` holds its last value, so an event that was waiting when the page opened is
    // delivered on subscription. The filter on `id` drops the null that `offerNextItem` puts back,
    // which would otherwise cause one more reload.
    const { appLessHomeNext, documentCountUpdated, messageFormCountUpdated } = this.shared;
    merge(
      messageFormCountUpdated.pipe(
        filter(
          ({ countType, isPolling }) => isPolling && countType === AppConstants.countTypes.forms,
        ),
      ),
      // It also follows every document event that carries `notifyOnSubmit`.
      documentCountUpdated,
      appLessHomeNext.pipe(filter((event) => !!event?.id)),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        // Not silent, so the old rows do not stay on view, where an item just finished could be
        // opened again. Its success also leads to `offerNextItem`.
        void this.cards.loadData('pendingItems');
        // What was submitted has only moved from one card to the other.
        void this.cards.loadData('completedItems', true);
      });
  }

  /** The event waits in its subject until the pending items have loaded, also through a failure. */
  private async offerNextItem(): Promise<void> {
    const itemStatus = this.shared.appLessHomeNext.value;
    if (!itemStatus) return;
    // Emptied before the question is asked. A pending list that loads while the question is open,
    // or later, then finds null and does not offer the same item again.
    this.shared.appLessHomeNext.next(null);
    const offer = nextItemOffer(itemStatus, this.cards.appLessHomeData().pendingItems);
    // With nothing to offer, the event's own message is all that is shown; with an offer that
    // message is left out.
    if (!offer) {
      if (itemStatus.message) this.common.showMessage(itemStatus.message, { isFailure: false });
      return;
    }
    const goesOn = await this.questions.ask({
      header: offer.header,
      message: 'MESSAGES.NEXT_FORM_OR_HOME',
      params: { more: offer.more },
      deed: 'BUTTONS.NEXT',
      refusal: 'BUTTONS.LATER',
    });
    // A refusal leaves the user on the home page, and the event is used up all the same.
    if (goesOn) await this.navigateToDetail(offer.next);
  }
}
