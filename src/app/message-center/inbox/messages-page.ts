/*
 * Lays out one message list, active or archived, and derives its title, period hint and row
 * context as signals. The query, list, selection and thread actions are provided by the component,
 * so each page instance has its own set, while the thread store and user data come from outside
 * it. Entering the view makes the query load, and a pull runs the query's refresh. The constructor
 * only sets up the return of keyboard focus after selecting.
 */
import {
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { AppConstants } from '../../core/constants/app-constants';
import { isTrueValue } from '../../core/helpers/blank';
import { emptyDateRange } from '../../core/state/date-filter';
import { SharedService } from '../../core/state/shared-service';
import { mayActForSeveral } from '../../core/people/acts-for-several';
import { TenantSettings } from '../../core/state/tenant-settings';
import { TextService } from '../../core/ui/text-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import { ActionButtonComponent } from '../../shared-ui/action-button/action-button-component';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { NearEndDirective } from '../../shared-ui/long-list/near-end-directive';
import { RowWindow } from '../../shared-ui/long-list/row-window';
import { ListStateComponent } from '../../shared-ui/paged-list/list-state-component';
import { limitingPeriod } from '../../shared-ui/search-bar/date-period';
import { SearchBarComponent } from '../../shared-ui/search-bar/search-bar-component';
import { SitesComponent } from '../../shared-ui/sites/sites-component';
import { SkeletonLoaderComponent } from '../../shared-ui/skeleton-loader/skeleton-loader-component';
import { ThreadStore } from '../store/thread-store';
import { InboxList } from './inbox-list';
import { InboxQuery } from './inbox-query';
import { SelectionHeadComponent } from './selection-head-component';
import { ThreadArchive } from './thread-archive';
import { ThreadForwarding } from './thread-forwarding';
import { ThreadItemComponent } from './thread-item-component';
import { ThreadMenu } from './thread-menu';
import { ThreadOpener } from './thread-opener';
import { RowContext } from './thread-row-view';
import { ThreadSelection } from './thread-selection';
import { ThreadTagging } from './thread-tagging';

/** The inbox, or its archive. The page only lays out what its providers do. */
@Component({
  selector: 'app-messages',
  imports: [
    ActionButtonComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    ListStateComponent,
    NearEndDirective,
    SearchBarComponent,
    SelectionHeadComponent,
    SitesComponent,
    SkeletonLoaderComponent,
    ThreadItemComponent,
    TranslatePipe,
  ],
  providers: [
    InboxList,
    InboxQuery,
    ThreadArchive,
    ThreadForwarding,
    ThreadMenu,
    ThreadOpener,
    ThreadSelection,
    ThreadTagging,
  ],
  templateUrl: './messages-page.html',
  styleUrl: './messages-page.scss',
})
export class MessagesPage {
  private readonly menu = inject(ThreadMenu);
  private readonly settings = inject(TenantSettings);
  private readonly shared = inject(SharedService);
  private readonly store = inject(ThreadStore);
  private readonly texts = inject(TextService);
  protected readonly list = inject(InboxList);
  protected readonly query = inject(InboxQuery);
  protected readonly selection = inject(ThreadSelection);

  /**
   * Undefined while the button isn't rendered, hence the optional call where it gets the focus.
   */
  private readonly selectButton = viewChild<ElementRef<HTMLElement>>('select');

  protected readonly button = AppConstants.startNewChatButton;
  protected readonly monthTypes = AppConstants.monthTypes.messages;
  /**
   * Read once when the page is created, unlike the computed values below.
   */
  protected readonly isPatient = this.settings.loggedUserIsPatient();
  protected readonly siteLabel = this.settings.getSiteLabelBasedOnMultiAdmission('SITES');
  /**
   * Needs the injected list, so it must stay below that field. Rows are identified by their
   * chatroomId.
   */
  protected readonly window = new RowWindow(this.list.rows, (thread) => thread.chatroomId);

  /**
   * With 3 unread messages the active list's title ends in "(3)"; with 0 it is the bare title. The
   * archive returns early and shows no count.
   */
  protected readonly titleWithCount = computed(() => {
    if (this.list.isArchived) return this.texts.translate('TITLES.ARCHIVED_MESSAGES');
    const title = this.texts.translate('TITLES.MESSAGES');
    const unread = this.store.messageUnreadCount();
    return unread ? `${title} (${unread})` : title;
  });

  /** An older chat is neither listed nor found. */
  protected readonly listedDays = computed(() => {
    // A filter without a date range is treated as having an empty one.
    const { selectedDateOptions, dateRange } = this.query.filter();
    return limitingPeriod(selectedDateOptions, dateRange ?? emptyDateRange(), this.texts);
  });

  /**
   * Gathers what the rows need from the page in one object, which is recomputed when a signal read
   * here changes. Patients are named if the user is an alternate contact or may act for several;
   * either is enough.
   */
  protected readonly context = computed<RowContext>(() => {
    const { isArchived, enableFlagging, mayTag } = this.menu.rights();
    return {
      isArchived,
      enableFlagging,
      showsTags: mayTag,
      namesPatients:
        isTrueValue(this.shared.userData()?.['isAlternateContact']) ||
        mayActForSeveral(this.shared.userData()),
      siteLabelPdg: this.settings.getSiteLabelBasedOnMultiAdmission('SITE'),
    };
  });

  constructor() {
    // Remembers the mode of the previous run. It starts as false, so opening the page doesn't move
    // the focus; only a change from true to false does.
    let wasSelecting = false;
    // Runs after rendering, because the button can take the focus only once it is in the DOM
    // again.
    afterRenderEffect(() => {
      // Read on every run, outside the condition, so that the effect keeps tracking it.
      const isSelecting = this.selection.isOn();
      // The control that ended the mode has gone, and the keyboard's place with it.
      if (wasSelecting && !isSelecting) this.selectButton()?.nativeElement.focus();
      // Must follow the check. The button's own signal may trigger another run, and by then this
      // is false, so the focus isn't taken twice.
      wasSelecting = isSelecting;
    });
  }

  /**
   * Ionic calls this at each visit, also when it shows a page kept on the stack, for which the
   * constructor doesn't run again.
   */
  ionViewWillEnter(): void {
    this.query.enter();
  }

  protected async doRefresh(refresher: IonRefresher): Promise<void> {
    // The refresher is completed only after the wait, so its spinner lasts as long as the refresh.
    await this.query.doRefresh();
    await refresher.complete();
  }
}
