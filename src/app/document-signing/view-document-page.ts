/*
 * Hosts two modes of one page: designing a document's fields or signing them. The constructor
 * picks the mode from the navigation state and sets either `design` or `signing`; later questions
 * about leaving and unsaved input go to whichever is set. The stores and helpers are provided by
 * the component, so each opened page has its own set, shared with its child components. The class
 * also looks after the focus, when a focused button disappears and when the keyboard opens.
 */
import {
  Component,
  DOCUMENT,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronBack, chevronForward, close } from 'ionicons/icons';
import { delay, filter } from 'rxjs';
import { ActivityService } from '../core/activity/activity-service';
import { ActivityNames } from '../core/constants/activity-names';
import { DeviceKeyboard } from '../core/device/device-keyboard';
import { isPresent } from '../core/helpers/blank';
import { injectIsPausedByCall } from '../core/helpers/navigation-state';
import { TranslatePipe } from '../core/ui/translate-pipe';
import type { PageWithInput } from '../core/unsent/unsaved-input';
import type { DesignViewState, SignatureRequest } from '../document-center';
import { DoneNoteComponent } from '../shared-ui/done-note/done-note-component';
import { LoadFailureComponent } from '../shared-ui/load-failure/load-failure-component';
import { DesignFields } from './design/design-fields';
import { DesignHeader } from './design/design-header';
import { DesignStore } from './design/design-store';
import { DesignTools } from './design/design-tools';
import { RequestSender } from './design/request-sender';
import { FieldFilling } from './filling/field-filling';
import { SavedSignature } from './filling/saved-signature';
import { DocumentPages } from './page/document-pages';
import { DocumentSheet } from './page/document-sheet';
import { PageExits } from './page/page-exits';
import { PageOrientation } from './page/page-orientation';
import { SingleSending } from './page/single-sending';
import { SignedCopy } from './signing/signed-copy';
import { SigningBar } from './signing/signing-bar';
import { SigningFields } from './signing/signing-fields';
import { SigningHeader } from './signing/signing-header';
import { SigningStore } from './signing/signing-store';
import { Submission } from './signing/submission';

/**
 * All parts are optional, because the page can also be opened by its address alone.
 */
type PageState = Partial<DesignViewState> & { documentInfo?: SignatureRequest };

/** The frame in which a sender places the fields of a document, or a signer fills them. */
@Component({
  selector: 'app-view-document-page',
  imports: [
    DesignFields,
    DesignHeader,
    DesignTools,
    DocumentSheet,
    DoneNoteComponent,
    IonContent,
    IonIcon,
    LoadFailureComponent,
    SigningBar,
    SigningFields,
    SigningHeader,
    TranslatePipe,
  ],
  providers: [
    DesignStore,
    DocumentPages,
    FieldFilling,
    PageExits,
    PageOrientation,
    RequestSender,
    SavedSignature,
    SignedCopy,
    SigningStore,
    SingleSending,
    Submission,
  ],
  templateUrl: './view-document-page.html',
  styleUrl: './view-document-page.scss',
  host: { '(focusin)': 'focused = $any($event.target)' },
})
export class ViewDocumentPage implements PageWithInput {
  protected readonly pages = inject(DocumentPages);
  protected readonly exits = inject(PageExits);
  private readonly document = inject(DOCUMENT);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected focused?: HTMLElement;

  /**
   * Exactly one of these two is set in the constructor, and it tells the mode from then on.
   */
  protected readonly design?: DesignStore;
  protected readonly signing?: SigningStore;
  protected readonly isClosed = computed(() => Boolean(this.exits.completedMessage()));

  constructor() {
    addIcons({ chevronBack, chevronForward, close });
    // The current navigation exists only while the router is navigating, so its state is read here
    // and not later. Without it the empty object leads to signing.
    const state: PageState = inject(Router).currentNavigation()?.extras.state ?? {};
    const { folder, selectDocument, documentInfo } = state;
    // Both values are required for designing; with only one of them the page opens for signing.
    if (isPresent(folder) && isPresent(selectDocument)) {
      this.design = inject(DesignStore);
      this.design.open({ folder, selectDocument });
    } else {
      const signing = (this.signing = inject(SigningStore));
      // Obtained here because injecting works during construction but not inside the later
      // `filter` callback.
      const isPausedByCall = injectIsPausedByCall();
      // The kit tells the parameters anew whenever the user comes back to the page.
      inject(ActivatedRoute)
        .params.pipe(
          filter(() => !isPausedByCall()),
          takeUntilDestroyed(),
        )
        .subscribe(({ documentId = 0, senderTenant = 0 }) =>
          signing.open(Number(documentId), Number(senderTenant), documentInfo),
        );
    }

    // The two bare reads make the effect run again when the controls or the closing message
    // change; `focused` is a plain property and would not trigger it. Running after rendering
    // matters, since only then has a removed button left the DOM.
    afterRenderEffect(() => {
      this.signing?.controls();
      this.exits.completedMessage();
      this.passFocusOn();
    });
    inject(ActivityService).trackActivity({ type: ActivityNames.pageAccess });
    void inject(PageOrientation).lockDeviceOrientation();
    // The refocusing waits 100 ms after the keyboard's event. `takeUntilDestroyed` comes after
    // `delay`, so a wait still running when the page is destroyed ends without effect.
    inject(DeviceKeyboard)
      .keyboardDidShow$.pipe(delay(100), takeUntilDestroyed())
      .subscribe(() => this.focusAgain());
  }

  hasUnsavedInput(): boolean {
    // A closed page reports nothing unsaved, whatever its store still holds, so a finished signer
    // is not held back.
    return !this.isClosed() && Boolean((this.design ?? this.signing)?.hasUnsavedInput());
  }

  askToLeave(): Promise<boolean> {
    // The fallback applies when signing, where `design` is undefined.
    return this.design?.askToLeave() ?? this.exits.askToStopSigning();
  }

  leadsOnTo(url: string): boolean {
    // False for every address when signing.
    return Boolean(this.design?.leadsOnTo(url));
  }

  /** A step's button goes with the step, and would take the keyboard's place on the page along. */
  private passFocusOn(): void {
    // An element still in the document keeps its focus; only one that has been removed needs a
    // successor.
    if (!this.focused || this.focused.isConnected) return;
    // Forgotten first, so a later run does not move the focus again on account of the same lost
    // element.
    this.focused = undefined;
    this.host
      .querySelector<HTMLElement>('app-done-note, .message, footer .main, header .main')
      ?.focus();
  }

  /** Phones scroll a box out from under the keyboard only when it gets the focus. */
  private focusAgain(): void {
    const box = this.document.activeElement;
    // Other elements, single-line inputs included, are left as they are.
    if (!(box instanceof HTMLTextAreaElement)) return;
    // Focusing an element that already has the focus does nothing, so it must lose it first.
    box.blur();
    box.focus();
  }
}
