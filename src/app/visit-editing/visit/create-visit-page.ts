/*
 * Runs the page on which a visit is created or edited, as the key in the route decides. The
 * services are provided by the page itself, so its sections share one set of them, and that set
 * goes when the page does. Each entry passes through `open`, which clears what an earlier one left
 * behind and then lets the loader start. From there the store's signals decide the title and the
 * buttons, whose presses go to `VisitActions`.
 */
import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { RoutePaths } from '../../core/constants/route-paths';
import { AfterPaint } from '../../core/helpers/after-paint';
import { onPageEntry } from '../../core/helpers/navigation-state';
import { SharedService } from '../../core/state/shared-service';
import { CommonService } from '../../core/ui/common-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import type { VisitEditState } from '../../schedule-center';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import type { Moment } from '../timing/span';
import { isEditSeriesMode } from './rules/series';
import { offeredActions } from './rules/visit-rights';
import { ActionBarComponent } from './sections/action-bar-component';
import { AdditionalDetailsComponent } from './sections/additional-details-component';
import { PatientInformationComponent } from './sections/patient-information-component';
import { ScheduleDetailsComponent } from './sections/schedule-details-component';
import { ScheduleStatusComponent } from './sections/schedule-status-component';
import { VisitSectionComponent } from './sections/visit-section-component';
import { ActionRunner } from './services/action-runner';
import { SectionScroller } from './services/section-scroller';
import { VisitActions } from './services/visit-actions';
import { VisitAttachments } from './services/visit-attachments';
import { VisitChoosers } from './services/visit-choosers';
import { VisitClock } from './services/visit-clock';
import { VisitLoader } from './services/visit-loader';
import { VisitRefresh } from './services/visit-refresh';
import { VisitSaver } from './services/visit-saver';
import { VisitStore } from './services/visit-store';

/**
 * Every part is optional, so `open` checks what has come: a date and time serve a new visit,
 * `data` and `editType` an edit.
 */
type OpeningState = Partial<VisitEditState> & { selectedDateTime?: Partial<Moment> };

/** Creates a visit, or edits the one whose key is in the route. */
@Component({
  selector: 'app-create-visit',
  imports: [
    ActionBarComponent,
    AdditionalDetailsComponent,
    FooterComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    PatientInformationComponent,
    ScheduleDetailsComponent,
    ScheduleStatusComponent,
    TranslatePipe,
    VisitSectionComponent,
  ],
  providers: [
    ActionRunner,
    SectionScroller,
    VisitActions,
    VisitAttachments,
    VisitChoosers,
    VisitClock,
    VisitLoader,
    VisitRefresh,
    VisitSaver,
    VisitStore,
  ],
  templateUrl: './create-visit-page.html',
  styleUrl: './create-visit-page.scss',
})
export class CreateVisitPage implements PageWithInput {
  /**
   * Null on the route without a key. Read from the snapshot once, so the page stays with the key
   * it was created for.
   */
  private readonly visitKey = inject(ActivatedRoute).snapshot.paramMap.get('visitKey');

  private readonly attachments = inject(VisitAttachments);
  private readonly common = inject(CommonService);
  private readonly runner = inject(ActionRunner);
  private readonly saver = inject(VisitSaver);

  protected readonly actions = inject(VisitActions);
  protected readonly calendar = RoutePaths.scheduleCenterVisits;
  protected readonly clock = inject(VisitClock);
  protected readonly isBusy = this.runner.isBusy;
  protected readonly loader = inject(VisitLoader);
  protected readonly store = inject(VisitStore);

  /**
   * Needs no signal, as the key never changes during the page's life.
   */
  protected readonly readOnlyNotice = this.visitKey
    ? 'MESSAGES.VISIT_READ_ONLY'
    : 'MESSAGES.VISIT_CREATION_NOT_ALLOWED';

  /** The first section fills the screen. */
  protected readonly lowerSections = new AfterPaint();
  /**
   * Asked again whenever the form, the rights or the context changes; `buttons` only arranges the
   * result.
   */
  protected readonly offered = computed(() =>
    offeredActions(this.store.form(), this.store.rights(), this.store.context()),
  );
  /** The main one comes last. After a visit that is its completion. */
  protected readonly buttons = computed(() => {
    const { actions } = this;
    const { send, complete, update } = this.offered();
    // An actual time out in the form counts as the visit being over, and only moves the
    // completion; whether it is offered is up to `offeredActions`.
    const isStopped = !!this.store.form().actualTimeOut;
    // Built once and placed at one of two spots below. If completing and updating are both
    // offered, the order is Complete, Update before the time out is set, and Update, Complete
    // afterwards.
    const completion = {
      text: 'BUTTONS.COMPLETE',
      isOffered: complete,
      press: () => actions.completeVisit(),
    };
    return [
      {
        text: 'BUTTONS.SAVE_AS_DRAFT',
        isOffered: send,
        // Saving a draft and sending hang on the same `send`, so they appear together or not at
        // all.
        press: () => actions.handleAction('save-as-draft'),
      },
      { text: 'BUTTONS.SEND', isOffered: send, press: () => actions.handleAction('save') },
      ...(isStopped ? [] : [completion]),
      { text: 'BUTTONS.UPDATE', isOffered: update, press: () => actions.handleAction('update') },
      ...(isStopped ? [completion] : []),
    ].filter(({ isOffered }) => isOffered);
  });
  protected readonly title = computed(() => {
    if (!this.visitKey) return 'TITLES.CREATE_VISIT';
    // The stored visit is looked at only when there is a key, so a new one keeps its title
    // whatever the store holds.
    return isEditSeriesMode(this.store.stored()) ? 'TITLES.EDIT_VISIT_SERIES' : 'TITLES.EDIT_VISIT';
  });

  constructor() {
    // The second argument is an abort signal that belongs to this entry of the page, not the visit
    // being edited.
    onPageEntry<OpeningState>((state, visit) => this.open(state, visit));
    // The assignment rules depend on config values that can change while the page is open, so they
    // are applied again after each update. Without an argument `takeUntilDestroyed` needs an
    // injection context, which the constructor provides.
    inject(SharedService)
      .configValuesUpdated.pipe(takeUntilDestroyed())
      .subscribe(() => this.loader.applyAssignedToPermissionRules());
  }

  /**
   * Ionic calls this by its name once the transition to the page has finished, so the lower
   * sections don't start while it still runs.
   */
  ionViewDidEnter(): void {
    this.lowerSections.start();
  }

  hasUnsavedInput(): boolean {
    // While the runner is leaving, the answer is false even if the form or the attachments differ,
    // so that a departure it has begun isn't held up.
    return !this.runner.isLeaving && (this.store.hasChanges() || this.attachments.hasChanges());
  }

  private open(state: Partial<OpeningState>, visit: AbortSignal): void {
    const { data, editType, selectedDateTime } = state;
    // Ionic can keep a page and enter it again, so the same instance may still hold input from
    // before. The runner gets the signal of the new entry, and the leftovers are dropped before
    // the loader starts, so that the reset can't touch what it brings.
    this.runner.enter(visit);
    this.saver.forget();
    this.store.dropChanges();
    this.attachments.dropChanges();
    // Without a key a new visit begins, at the selected date and time if there is one. A key needs
    // both `data` and `editType`; if either is missing there is nothing to start editing with, and
    // the user is sent to the visits of the schedule center.
    if (!this.visitKey) this.loader.startNew(selectedDateTime);
    else if (data && editType) this.loader.startEditing(this.visitKey, { data, editType });
    else this.common.redirectPage(RoutePaths.scheduleCenterVisits);
  }
}
