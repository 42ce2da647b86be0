/*
 * Shows one worklist of signature requests and turns the user's gestures into filter changes,
 * reloads, row actions and navigation. The rows and the filter live in the worklist object, which
 * the row actions share, so a row they remove disappears here too. Filter handlers change the
 * filter first and then reload. Entering and every reload end in the same step, which opens the
 * linked document for someone who came from a partner's system.
 */
import { Component, ElementRef, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';
import { formatCalendarDay } from '../../core/helpers/dates';
import type { DateRange } from '../../core/state/date-filter';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { NavController } from '../../core/ui/nav-controller';
import { TextService } from '../../core/ui/text-service';
import type {
  DataListEvent,
  DataListExtraData,
} from '../../shared-ui/data-list/data-list-extra-data';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { ListOrGridComponent } from '../../shared-ui/list-or-grid/list-or-grid-component';
import { limitingPeriod } from '../../shared-ui/search-bar/date-period';
import { OtherDaysComponent } from '../../shared-ui/search-bar/other-days-component';
import {
  type DateFilterChange,
  SearchBarComponent,
} from '../../shared-ui/search-bar/search-bar-component';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { NewRequestButtonComponent } from '../home/new-request-button-component';
import { RequestActions } from './request-actions';
import { RequestWorklist } from './request-worklist';
import type { WorklistRow } from './worklist-kinds';

/** The pending, the completed or the archived signature requests of the user. */
@Component({
  selector: 'app-document-types',
  imports: [
    FooterComponent,
    HeaderComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    ListOrGridComponent,
    NewRequestButtonComponent,
    OtherDaysComponent,
    SearchBarComponent,
    SitesComponent,
  ],
  providers: [RequestWorklist, RequestActions],
  templateUrl: './document-worklist-page.html',
  styleUrl: '../../../theme/list-page.scss',
})
export class DocumentWorklistPage {
  private readonly actions = inject(RequestActions);
  private readonly activities = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly navigation = inject(NavController);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly texts = inject(TextService);
  /**
   * Provided by this component, so each page has its own, and the row actions injected above work
   * on this same instance.
   */
  private readonly worklist = inject(RequestWorklist);

  protected readonly kind = this.worklist.kind;
  protected readonly filter = this.worklist.filter;
  protected readonly list = this.worklist.paged;
  protected readonly hasMoreOnOtherDays = this.worklist.hasMoreOnOtherDays;
  protected readonly siteLabel = this.settings.getSiteLabelBasedOnMultiAdmission('SITES');
  protected readonly showsSites = this.settings.hasSeveralSites;

  /**
   * Derived from the filter's query, so the search text and the period that the list displays
   * follow each change of the filter without being set by hand.
   */
  protected readonly extraData = computed<DataListExtraData>(() => {
    const { searchText: text, selectedDateOptions, dateRange } = this.filter.query();
    return {
      image: 'icon/documents/document-grid.png',
      type: AppConstants.documents,
      trackBy: 'id',
      search: { text, date: limitingPeriod(selectedDateOptions, dateRange, this.texts) },
    };
  });

  /**
   * Ionic calls this on each entry, also when the user comes back to a page kept in the stack,
   * where Angular's init hook would not run again.
   */
  ionViewWillEnter(): void {
    void this.openLinked(this.worklist.enter());
  }

  /**
   * A document opens under this page's URL, and Ionic does not hide the page of the current URL.
   * It takes the class off again when the page returns.
   */
  ionViewDidLeave(): void {
    this.host.classList.add('ion-page-hidden');
  }

  protected searchDocuments({ text, date }: { text: string; date: DateRange | '' }): void {
    // A text that the filter reports as no change is neither logged nor loaded again.
    if (!this.filter.setSearchText(text)) return;
    // Without a date the selected date is logged as the empty string, because the formatting is
    // skipped for it; otherwise it is the first day of the range.
    this.activities.trackActivity({
      type: ActivityNames.signatureRequest,
      name: ActivityNames.searchDocuments,
      des: {
        data: {
          displayName: this.shared.userData()?.displayName,
          documentType: this.kind.type,
          keyWord: text,
          selectedDate: date && formatCalendarDay(date.from),
        },
        desConstant: ActivityNames.searchDocumentDes,
      },
    });
    void this.getDocuments();
  }

  /**
   * Clearing the text reloads only if the filter reports a change, and unlike a search it is not
   * logged.
   */
  protected closeSearch(): void {
    if (this.filter.setSearchText('')) void this.getDocuments();
  }

  /**
   * Dates have no test for a change, so each choice loads the list again.
   */
  protected loadFilterData(change: DateFilterChange): void {
    this.filter.setDates(change);
    void this.getDocuments();
  }

  protected showAllDays(): void {
    this.filter.showAllDays();
    void this.getDocuments();
  }

  protected filterSitesData(siteIds: readonly number[]): void {
    if (this.filter.setSites(siteIds)) void this.getDocuments();
  }

  /**
   * The rows stay in place while loading, and the refresher is closed only after the documents
   * have been fetched and a linked one, if any, has been handled.
   */
  protected async pullRefresh(refresher: IonRefresher): Promise<void> {
    await this.getDocuments({ keepsRows: true });
    await refresher.complete();
  }

  /**
   * The action names are exclusive, so at most one branch runs. Opening is immediate, while the
   * other actions run on their own and are not waited for.
   */
  protected selectAction({ action, item }: DataListEvent<WorklistRow>): void {
    if (action === 'click') this.open(item);
    if (action === 'resend') void this.actions.doResend(item);
    if (action === 'cancel') void this.actions.doCancel(item);
    if (action === 'archive') void this.actions.doArchive(item, 'ARCHIVE');
    if (action === 'restore') void this.actions.doArchive(item, 'RESTORE');
  }

  /**
   * Reloads go through here rather than straight to the worklist, so that a partner's document is
   * also looked for after a refresh or a changed filter.
   */
  private getDocuments(options?: { keepsRows: boolean }): Promise<void> {
    return this.openLinked(this.worklist.getDocuments(options));
  }

  /** Who came from a partner's system has come for the one document that was sent from there. */
  private async openLinked(documents: Promise<boolean>): Promise<void> {
    const hasCome = await documents;
    const partnerLink = this.shared.automaticLinkedItems();
    // An empty list ends this quietly; the error below is for a list that has rows but not the
    // linked one.
    if (!hasCome || !partnerLink || this.list.isEmpty()) return;
    // The link's id is turned into text for the search, whatever type it has.
    const row = this.list.find(String(partnerLink['documentId']));
    if (row) this.open(row);
    else this.common.showMessage('ERROR_MESSAGES.SOMETHING_WENT_WRONG');
  }

  /**
   * The row travels in the navigation state, while its id and the sender's tenant form the path.
   * The browser's URL stays that of the worklist, which is why the page has to hide itself on
   * leaving.
   */
  private open(row: WorklistRow): void {
    void this.navigation.navigateForward(
      [RoutePaths.documentCenter, 'view-document', row.id, row.senderTenant],
      { state: { documentInfo: row }, skipLocationChange: true },
    );
  }
}
