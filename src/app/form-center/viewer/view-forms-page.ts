/*
 * Shows one form and ties its session to the life of the page. Entering the page begins a session
 * from the navigation state, and the opener then starts the form. Leaving or destroying the page
 * resets that session. On phones the in-app host answers whether leaving would lose input;
 * elsewhere the page's own frame does. The session holds the current form, while the page keeps
 * its own reference for what must stay visible afterwards.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  computed,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../core/constants/app-constants';
import { PlatformInfo } from '../../core/device/platform-info';
import { isTrueValue } from '../../core/helpers/blank';
import { injectIsPausedByCall, onPageEntry } from '../../core/helpers/navigation-state';
import { InAppForm } from '../../core/session/in-app-form';
import { NavController } from '../../core/ui/nav-controller';
import { OutsideMarkup } from '../../core/ui/outside-markup';
import { Questions } from '../../core/ui/questions';
import { TranslatePipe } from '../../core/ui/translate-pipe';
import type { PageWithInput } from '../../core/unsent/unsaved-input';
import { FooterComponent } from '../../shared-ui/footer/footer-component';
import { HeaderComponent } from '../../shared-ui/header/header-component';
import { LoadFailureComponent } from '../../shared-ui/load-failure/load-failure-component';
import { FormChecks } from '../sending/form-checks';
import { FormDetailsComponent } from './details/form-details-component';
import { FormCompletion } from './form-completion';
import { FormFrameComponent } from './form-frame-component';
import { FormOpener } from './form-opener';
import { FrameInput } from './frame-input';
import { InAppFormHost } from './in-app/in-app-form-host';
import { SendCompletion } from './send-completion';
import { isCanceled, linesAbout } from './viewer-rules';
import { ViewerSession } from './viewer-session';
import type { OpenForm, ViewerState } from './viewer-state';

/** One form of the forms server: to fill, to edit, or to read what was submitted. */
@Component({
  selector: 'app-view-forms',
  imports: [
    FooterComponent,
    FormDetailsComponent,
    FormFrameComponent,
    HeaderComponent,
    IonContent,
    LoadFailureComponent,
    OutsideMarkup,
    TranslatePipe,
  ],
  providers: [
    FormChecks,
    FormCompletion,
    FormOpener,
    FrameInput,
    InAppFormHost,
    SendCompletion,
    ViewerSession,
  ],
  templateUrl: './view-forms-page.html',
  styleUrl: './view-forms-page.scss',
})
export class ViewFormsPage implements PageWithInput {
  private readonly completion = inject(FormCompletion);
  private readonly inAppHost = inject(InAppFormHost);
  private readonly inAppForm = inject(InAppForm);
  private readonly isPausedByCall = injectIsPausedByCall();
  /**
   * Must stay above `askToLeave`, whose initialiser reads it: class fields are set in the order in
   * which they are written.
   */
  private readonly isPhone = inject(PlatformInfo).isNative;
  private readonly navigation = inject(NavController);
  protected readonly frameInput = inject(FrameInput);
  protected readonly opener = inject(FormOpener);
  private readonly questions = inject(Questions);
  protected readonly session = inject(ViewerSession);

  private readonly top = viewChild<ElementRef<HTMLElement>>('top');
  /** Outlasts the session, so that header and footer stay as they are around a completion message. */
  protected readonly shown = signal<OpenForm | undefined>(undefined);
  protected readonly isCampaignForm = computed(() =>
    isTrueValue(this.shown()?.form.isCampaignForm),
  );
  /**
   * Follows the session, not `shown`, so these lines disappear as soon as the form is done.
   */
  protected readonly lines = computed(() => {
    const open = this.session.open();
    return open ? linesAbout(open) : [];
  });

  /** Its fields look as they do to whoever can fill them in. */
  protected readonly awaitsOthers = computed(
    () => this.session.open()?.formStatus === AppConstants.formPendingStatus,
  );

  /**
   * Templates reach only members of the class, so the imported function is offered as one.
   */
  protected readonly isCanceled = isCanceled;

  constructor() {
    onPageEntry<ViewerState>(({ viewData, formStatus }) => {
      // Without a form in the navigation state, as the viewer cannot rebuild one, it goes back
      // before any session begins.
      if (!viewData?.form) {
        this.navigation.back();
        return;
      }
      const open = this.session.begin({ viewData, formStatus });
      this.shown.set(open);
      // Listening is set up before the opener starts, so that reports set off by the start find
      // their listener.
      this.completion.listen(open);
      void this.opener.start(open);
    });
    // May follow a reset from `ionViewWillLeave`. The second one finds no current form and does
    // nothing, so a partner launch is not ended twice.
    inject(DestroyRef).onDestroy(() => this.session.resetPage());
  }

  ionViewWillLeave(): void {
    // A call that pauses the page also makes it leave the view; a reset then would throw away the
    // form being filled.
    if (!this.isPausedByCall()) this.session.resetPage();
  }

  /**
   * A property instead of a method, so that it can be undefined off phones, where the page has no
   * question of its own to ask.
   */
  readonly askToLeave = this.isPhone ? () => this.inAppHost.askToLeave() : undefined;

  /**
   * Off phones the first frame decides. With no frame yet, or with one that is only read, there is
   * nothing to lose, whatever `frameInput` says.
   */
  hasUnsavedInput(): boolean {
    if (this.isPhone) return this.inAppHost.mayHoldAnswers();
    const [frame] = this.opener.frames();
    return !!frame && !frame.isFormViewFrame && this.frameInput.isUnsaved();
  }

  protected async clearFormData(): Promise<void> {
    const question = { message: 'MESSAGES.CLEAR_FORM', deed: 'BUTTONS.CLEAR_FORM' };
    if (await this.questions.ask(question)) this.opener.clear();
  }

  protected onEditSubmitted(): void {
    // Closed here because `formRedirect` without a message returns early for users of the appless
    // home, and would leave the in-app session open.
    this.inAppForm.closeInAppSession();
    this.session.formRedirect();
  }

  protected scrollToTop(): void {
    // 'nearest' scrolls no further than needed, and not at all if the element is already in view.
    this.top()?.nativeElement.scrollIntoView({ block: 'nearest' });
  }
}
